import type { Json } from "../../http";

/** Updates that the service offers. There are none unless a test or a developer adds them. */
export class Updates {
  /** versions of the script bundle */
  readonly plugins: Json[] = [];
  /** the version of the host application */
  application: Json | null = null;
}
