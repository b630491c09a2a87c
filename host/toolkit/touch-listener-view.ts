/** An ordinary view: it gets all touches on its children, and they get theirs too. */
export { View as TouchListenerView } from "./view";
