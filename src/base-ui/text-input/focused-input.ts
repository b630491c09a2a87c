export { focusedInput } from "../utils/focused-input";
