/** Every view hears of the touches on its children, and they keep theirs. */
export { View as TouchListenerView } from "./view";
