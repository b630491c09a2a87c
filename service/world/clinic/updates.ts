import type { Json } from "../../http";

/** What the service offers to install. Nothing, unless a test or a developer adds it. */
export class Updates {
  /** builds of the script bundle */
  readonly plugins: Json[] = [];
  /** of the host application */
  application: Json | null = null;
}
