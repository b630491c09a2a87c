// What `host.ts` uses of React's package for drawing on something other than a browser's page.
declare module "react-reconciler" {
  import type { ReactNode } from "react";

  interface Renderer {
    createContainer(container: object, tag: number, ...options: unknown[]): object;
    updateContainerSync(element: ReactNode, root: object, parent: null, callback: null): void;
    flushSyncWork(): void;
  }
  export default function createRenderer(host: object): Renderer;
}
