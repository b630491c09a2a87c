// What a test waits for often comes with a module that loads late, which takes a busy machine more than the runner's
// one second. `expect.poll` has a setting for that, `vi.waitFor` has none.
import { vi } from "vitest";

const timeout = 10_000;
const { waitFor } = vi;

vi.waitFor = (callback, options) => waitFor(callback, typeof options === "number" ? options : { timeout, ...options });
