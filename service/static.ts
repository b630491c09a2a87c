import { readFile, stat } from "node:fs/promises";
import { extname, resolve, sep } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";

const types: Record<string, string> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json; charset=utf-8",
  ".svg": "image/svg+xml",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".ttf": "font/ttf",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".gif": "image/gif",
  ".ico": "image/x-icon",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
};
const compressible = new Set([".html", ".js", ".css", ".json", ".svg", ".txt", ".wasm", ".ttf"]);

const compress = {
  // higher qualities take 25 times as long and save three percent
  br: (bytes: Buffer) => promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: promisify(gzip) as (bytes: Buffer) => Promise<Buffer>,
};
type Encoding = keyof typeof compress;

/** Serves a folder of built files. `transformPage` may change the text of its pages. */
export function fileServer(folder: string, transformPage: (html: string) => string) {
  const root = resolve(folder);
  const ready = new Map<string, Promise<Buffer>>();

  async function content(file: string, version: string, encoding: Encoding | undefined): Promise<Buffer> {
    const key = `${file} ${version} ${encoding}`;
    let bytes = ready.get(key);
    if (!bytes) {
      bytes = readFile(file).then((read) => {
        const whole = extname(file) === ".html" ? Buffer.from(transformPage(read.toString())) : read;
        return encoding ? compress[encoding](whole) : whole;
      });
      ready.set(key, bytes);
      bytes.catch(() => ready.delete(key));
    }
    return bytes;
  }

  return async (request: Request): Promise<Response> => {
    if (request.method !== "GET" && request.method !== "HEAD") return new Response(null, { status: 405 });
    const path = pathOf(request.url);
    const file = path === undefined ? root : resolve(root, `.${path}`);
    const found = file.startsWith(root + sep) ? await stat(file).catch(() => undefined) : undefined;
    // no page is served in place of a missing file, so that the client notices
    if (!found?.isFile()) return new Response("Not found", { status: 404 });

    const version = `${found.size.toString(36)}-${found.mtimeMs.toString(36)}`;
    const accepted = request.headers.get("accept-encoding") ?? "";
    const encoding = compressible.has(extname(file))
      ? (["br", "gzip"] as const).find((name) => accepted.includes(name))
      : undefined;
    const headers = {
      "content-type": types[extname(file)] ?? "application/octet-stream",
      "cache-control": cacheControl(path!),
      "x-content-type-options": "nosniff",
      // other sites must not embed the client, because it holds the employee's token
      ...(extname(file) === ".html" && { "content-security-policy": "frame-ancestors 'none'" }),
      vary: "accept-encoding",
      etag: `W/"${version}"`,
      ...(encoding && { "content-encoding": encoding }),
    };
    // pages contain settings of this run, so they are always sent anew
    if (extname(file) !== ".html" && request.headers.get("if-none-match") === headers.etag)
      return new Response(null, { status: 304, headers });
    return new Response(new Uint8Array(await content(file, version, encoding)), { headers });
  };
}

function cacheControl(path: string): string {
  // the bundler puts a hash into the names of its files directly in "assets", so these never change
  if (/^\/assets\/[^/]+-[\w-]{8}\.\w+$/.test(path)) return "public, max-age=31536000, immutable";
  // Pictures appear in every row of a list, so they are cached for an hour, and an old one may be shown while it is
  // loaded again.
  if (path.startsWith("/assets/images/")) return "max-age=3600, stale-while-revalidate=604800";
  return "no-cache";
}

function pathOf(url: string): string | undefined {
  try {
    const path = decodeURIComponent(new URL(url).pathname);
    return path === "/" ? "/index.html" : path;
  } catch {
    return undefined;
  }
}
