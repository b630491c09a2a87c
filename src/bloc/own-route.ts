import { createContext } from "react";

/** The key of the page, dialog or sheet that a view stands on. */
export const OwnRoute = createContext("");
