import type { Plugin } from "vite";

const client = /\/src\/app\/main\.tsx$/;

/**
 * Adds the client's files to the page, so that the browser loads them together with the host's. Otherwise it would only
 * start when the host is running.
 */
export const preloadClient = (): Plugin => ({
  name: "preload-client",
  transformIndexHtml: {
    order: "post",
    handler: (_html, { bundle = {}, chunk: host }) => {
      const main = Object.values(bundle).find(
        (file) => file.type === "chunk" && client.test(file.facadeModuleId ?? ""),
      );
      if (main?.type !== "chunk") return [];
      const link = (href: string, attrs: object) => ({
        tag: "link",
        attrs: { ...attrs, href: `/${href}`, crossorigin: true },
        injectTo: "head" as const,
      });
      const scripts = [main.fileName, ...main.imports.filter((file) => file !== host?.fileName)];
      const styles = [...(main.viteMetadata?.importedCss ?? [])];
      return [
        ...scripts.map((file) => link(file, { rel: "modulepreload" })),
        ...styles.map((file) => link(file, { rel: "preload", as: "style" })),
      ];
    },
  },
});
