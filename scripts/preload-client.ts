import type { Plugin } from "vite";

const client = /\/src\/app\/main\.tsx$/;

/**
 * The host loads the client once it stands itself. The page names the client's files all the same, so that the browser
 * fetches them beside the host's.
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
