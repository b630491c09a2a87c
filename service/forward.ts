import {
  type IncomingHttpHeaders,
  type IncomingMessage,
  request as plainRequest,
  type ServerResponse,
} from "node:http";
import { request as secureRequest } from "node:https";
import type { Duplex } from "node:stream";
import { noPage } from "./http";

/** Hands the client's calls on to another service, so that the browser sees one address for both. */
export class Forwarder {
  private constructor(private readonly service: URL) {}

  /** Checks the address first. If it fails, the error's message is meant for the person who starts the system. */
  static async to(address: string): Promise<Forwarder> {
    if (!URL.canParse(address) || !/^https?:$/.test(new URL(address).protocol))
      throw new Error(`"${address}" is no address of a service. One looks like this: https://clinic.example`);
    const service = new URL(address);
    // any answer will do: it shows that the service is running
    await fetch(service, { method: "HEAD", redirect: "manual" }).catch(() => {
      throw new Error(`No service answers at ${service.origin}.`);
    });
    return new Forwarder(service);
  }

  pass(request: IncomingMessage, response: ServerResponse): void {
    const forwarded = this.ask(request);
    forwarded.on("response", (answer) => {
      response.writeHead(answer.statusCode ?? 502, { ...withoutCookies(answer.headers), ...noPage });
      answer.pipe(response);
    });
    forwarded.on("error", () => {
      if (response.headersSent) return response.destroy();
      response.writeHead(502, { "content-type": "application/json" });
      response.end(JSON.stringify({ error: { code: 502, message: "无法连接服务" } }));
    });
    request.pipe(forwarded);
  }

  /** Forwards the connection of the push socket. */
  passSocket(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    const forwarded = this.ask(request);
    forwarded.on("upgrade", ({ headers }, far, farHead) => {
      const lines = Object.entries(withoutCookies(headers)).map(([name, value]) => `${name}: ${value}`);
      socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join("\r\n")}\r\n\r\n`);
      far.write(head);
      socket.write(farHead);
      far.pipe(socket).pipe(far);
      for (const [end, other] of [
        [far, socket],
        [socket, far],
      ] as const)
        end.on("error", () => other.destroy());
    });
    for (const refusal of ["response", "error"]) forwarded.on(refusal, () => socket.destroy());
    socket.on("error", () => forwarded.destroy());
    forwarded.end();
  }

  private ask({ method, url, headers }: IncomingMessage) {
    const send = this.service.protocol === "https:" ? secureRequest : plainRequest;
    return send(new URL(url ?? "/", this.service), {
      method,
      headers: { ...withoutCookies(headers), host: this.service.host },
    });
  }
}

/** Browsers keep one set of cookies for all programs on this computer. The client needs none. */
function withoutCookies({ cookie, "set-cookie": _, ...headers }: IncomingHttpHeaders): IncomingHttpHeaders {
  return headers;
}
