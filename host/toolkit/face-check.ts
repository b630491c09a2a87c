import type * as face from "./face";
import type * as toolkit from "./index";

// Checks that the toolkit has the types that `face.d.ts` promises to the client. Nothing here runs.
declare const built: typeof toolkit;
built satisfies typeof face;
