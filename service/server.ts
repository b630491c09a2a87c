// Serves the client and the service behind it on one port of this machine. Settings: the options below, or the
// environment's PORT, HOST, SERVICE, PASSWORD_KEY, SIGN_KEY, EXAMPLE_PASSWORD and ANNOUNCEMENT_URL.
import { createServer, type IncomingMessage, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { networkInterfaces } from "node:os";
import type { Duplex } from "node:stream";
import { fileURLToPath, pathToFileURL } from "node:url";
import { parseArgs } from "node:util";
import { getRequestListener } from "@hono/node-server";
import { WebSocketServer } from "ws";
import { apiRoot, createService, type Service } from "./app";
import { Forwarder } from "./forward";
import { newId } from "./ids";
import { fileServer } from "./static";
import { examplePeople } from "./world/people/example-people";
import type { WorldSettings } from "./world/world";

export interface ServerOptions extends Partial<WorldSettings> {
  /** 0 chooses a free port */
  port?: number;
  host?: string;
  /** address of another service, which then answers in place of this one */
  serviceAddress?: string | undefined;
  /** builds the client's files when they are asked for, and again when they change */
  dev?: boolean;
  /**
   * a JSON file with an announcement for clients, for example of an outage:
   * {"type":1,"status":1,"title":"…","content":"…"}
   */
  announcementUrl?: string | undefined;
}

export interface RunningServer {
  address: string;
  service: Service;
  close(): Promise<void>;
}

export async function startServer(options: ServerOptions = {}) {
  const { port = 0, host = "127.0.0.1", dev = false, announcementUrl, serviceAddress, ...settings } = options;
  const forwarder = serviceAddress === undefined ? undefined : await Forwarder.to(serviceAddress);
  const passwordKey = settings.passwordKey ?? newId();
  const service = createService({ ...settings, passwordKey });
  const pageSettings = JSON.stringify({ passwordKey, signKey: settings.signKey, announcementUrl }).replaceAll(
    "<",
    "\\u003c",
  );

  const server = createServer();
  const client = dev ? await developedClient(server, pageSettings) : builtClient(pageSettings);
  const api = getRequestListener(service.fetch);
  server.on("request", (request, response) => {
    if (!request.url?.startsWith("/api/")) client.listener(request, response);
    else if (forwarder) forwarder.pass(request, response);
    else void api(request, response);
  });
  acceptPushSockets(server, service, dev, forwarder);

  await new Promise<void>((listening, failed) => {
    server.once("error", failed);
    server.listen(port, host, listening);
  });
  const { port: used } = server.address() as AddressInfo;
  const running: RunningServer = {
    address: `http://${nameOf(host)}:${used}/`,
    service,
    close: async () => {
      await client.close();
      server.closeAllConnections();
      await new Promise((closed) => server.close(closed));
    },
  };
  return running;
}

/** What to type into a browser. For a service that is open to the network, that is this computer's address there. */
function nameOf(host: string): string {
  if (host === "127.0.0.1") return "localhost";
  if (host !== "0.0.0.0") return host;
  const addresses = Object.values(networkInterfaces()).flatMap((list) => list ?? []);
  return addresses.find(({ family, internal }) => family === "IPv4" && !internal)?.address ?? "localhost";
}

const settingsTag = (json: string) => `<script type="application/json" id="settings">${json}</script>`;

function builtClient(pageSettings: string) {
  const folder = fileURLToPath(new URL("../dist", import.meta.url));
  const files = fileServer(folder, (html) => html.replace("</head>", () => `${settingsTag(pageSettings)}</head>`));
  return { listener: getRequestListener(files), close: async () => {} };
}

async function developedClient(server: Server, pageSettings: string) {
  const vite = await import("vite");
  const built = await vite.createServer({
    configFile: fileURLToPath(new URL("../vite.config.ts", import.meta.url)),
    appType: "mpa",
    server: { middlewareMode: true, hmr: { server } },
    plugins: [
      {
        name: "page-settings",
        transformIndexHtml: () => [
          {
            tag: "script",
            attrs: { type: "application/json", id: "settings" },
            children: pageSettings,
            injectTo: "head",
          },
        ],
      },
    ],
  });
  return { listener: built.middlewares, close: () => built.close() };
}

function acceptPushSockets(server: Server, { push }: Service, dev: boolean, forwarder?: Forwarder): void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 1024 * 1024 });
  server.on("upgrade", (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const url = request.url ?? "";
    if (!url.startsWith(`${apiRoot}/push`)) {
      // the bundler's own socket uses the same port, so it must stay open
      if (!dev) socket.destroy();
      return;
    }
    if (forwarder) return forwarder.passSocket(request, socket, head);
    socket.on("error", () => socket.destroy());
    sockets.handleUpgrade(request, socket, head, (client) => {
      const connection = push.open({ send: (text) => client.send(text), close: () => client.close() });
      client.on("error", () => client.terminate());
      client.on("message", (data, isBinary) => !isBinary && connection.receive(data.toString()));
      client.on("close", () => connection.close());
    });
  });
}

async function main(): Promise<void> {
  const { env } = process;
  const { values } = parseArgs({
    options: {
      port: { type: "string", default: env.PORT ?? "8420" },
      host: { type: "string", default: env.HOST ?? "127.0.0.1" },
      service: { type: "string", default: env.SERVICE || undefined },
      dev: { type: "boolean", default: false },
    },
  });
  const examplePassword = env.EXAMPLE_PASSWORD || newId().slice(0, 8);
  const { address } = await startServer({
    port: portOf(values.port),
    host: values.host,
    dev: values.dev,
    serviceAddress: values.service,
    passwordKey: env.PASSWORD_KEY || undefined,
    signKey: env.SIGN_KEY || undefined,
    announcementUrl: env.ANNOUNCEMENT_URL || undefined,
    examplePassword,
  });
  if (values.service) {
    console.log(`\nThe client is open: ${address}\nIts calls go to ${values.service}.\n`);
    return;
  }
  const people = Object.values(examplePeople).map(({ mobile, name, job }) => `  ${mobile}  ${name}  ${job}`);
  console.log(`
The clinic is open: ${address}

Sign in with one of these numbers and the password ${examplePassword},
or with an SMS code, which appears here.

${people.join("\n")}
`);
}

function portOf(text: string): number {
  const port = Number(text);
  if (text && Number.isInteger(port) && port >= 0 && port < 65536) return port;
  throw new UsageError(`"${text}" is no port.`);
}

/** whether `npm run dev` has started this process, by a watcher that starts it again when a file changes */
const isWatched = process.env.npm_lifecycle_event === "dev";

/** The command was wrong, so it doesn't help to change the code. */
class UsageError extends Error {}

/** Says what to type instead, if that would help. */
function explained(error: NodeJS.ErrnoException & { port?: number }): Error {
  const command = isWatched ? "npm run dev" : "npm start";
  const example = (port: number) => `${command} -- --port ${port}`;
  if (error.code === "EADDRINUSE")
    return new UsageError(`Port ${error.port} is in use. Take another one: ${example((error.port ?? 0) + 1)}`);
  const isUsage = error instanceof UsageError || error.code?.startsWith("ERR_PARSE_ARGS");
  return isUsage ? new UsageError(`${error.message}\nOptions follow a "--": ${example(9000)}`) : error;
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href)
  main().catch((cause) => {
    const error = explained(cause);
    console.error(error.message);
    if (error instanceof UsageError && isWatched) process.kill(process.ppid);
    process.exit(1);
  });
