// Replaces `@host` in unit tests. Files are kept in memory, and requests are answered by the development service. The
// functions below set other answers.
import type { Service } from "@service/app";
import { onHostEvent } from "../host/modules/events";
import { files } from "../host/modules/files/files";
import { callUIFunction } from "../host/modules/host";
import { setLogLevel } from "../host/modules/log";
import { http, network } from "../host/modules/network";
import { callModule } from "../host/modules/table";
import type { Host, HostHttpReply, HostHttpRequest, HostSocket, HostSocketListener } from "../host/toolkit/face";

export { globalErrorHandle } from "../host/modules/error-handle";
export { emitHostEvent } from "../host/modules/events";
export { HostAnimation } from "../host/toolkit/motion/animation";
export * from "./elements";

type Answer = (args: any) => unknown;
type HttpAnswer = (request: HostHttpRequest) => Partial<HostHttpReply> | Promise<Partial<HostHttpReply>>;
type SocketAnswer = (url: string, listener: HostSocketListener) => HostSocket;

/** The device on which the client runs. Tests can change it. */
export const device = {
  platform: "ios" as Host["platform"],
  screen: { width: 390, height: 844, statusBarHeight: 0, scale: 3 },
  window: { width: 390, height: 844 },
  pixelRatio: 3,
  settings: { apiHost: "http://localhost", mallHost: "mall.example", passwordKey: "test" } as Record<
    string,
    string | undefined
  >,
};

/** Every call to the host, oldest first. */
export const hostCalls: { module: string; method: string; args: any }[] = [];

const answers = new Map<string, Answer>();
let httpAnswer: HttpAnswer | undefined;
let socketAnswer: SocketAnswer | undefined;
let service: Promise<Service> | undefined;

export const answerCall = (module: string, method: string, answer: Answer) =>
  answers.set(`${module}.${method}`, answer);

/**
 * Sets the answer to all requests. Missing members are those of a successful answer. Without an argument, the
 * development service answers again.
 */
export function answerHttp(answer?: HttpAnswer): void {
  httpAnswer = answer;
}

export function answerSocket(answer: SocketAnswer): void {
  socketAnswer = answer;
}

/** The development service of this test, created when it is first needed. */
export function developmentService(): Promise<Service> {
  service ??= import("@service/app").then(({ createService }) =>
    createService({
      passwordKey: device.settings.passwordKey,
      signKey: device.settings.signKey,
      examplePassword: "example",
      log: () => {},
    }),
  );
  return service;
}

/** Lets this device work with a service that others use too. */
export function shareService(shared: Service): void {
  service = Promise.resolve(shared);
}

/** Resets everything: files, recorded calls, answers and the service. */
export function resetHost(): void {
  files.wipe();
  hostCalls.length = 0;
  answers.clear();
  httpAnswer = socketAnswer = service = undefined;
}

// not logged, because tests cause errors on purpose
setLogLevel(Number.POSITIVE_INFINITY);
network.fetch = async (request) => (await developmentService()).fetch(request);

export const host: Host = {
  async call(module, method, args = {}) {
    hostCalls.push({ module, method, args });
    const answer = answers.get(`${module}.${method}`);
    return (answer ? answer(args) : callModule(module, method, args)) as any;
  },
  on: onHostEvent,
  async http(request) {
    if (!httpAnswer) return http(request);
    return { ok: true, status: 200, statusText: "OK", text: "", ...(await httpAnswer(request)) };
  },
  socket: (url, listener) => (socketAnswer ? socketAnswer(url, listener) : connect(listener)),
  callUIFunction,
  measureInWindow: async () => ({ x: 0, y: 0, width: 0, height: 0 }),
  measureInAncestor: async () => ({ x: 0, y: 0, width: 0, height: 0 }),
  get platform() {
    return device.platform;
  },
  get screen() {
    return device.screen;
  },
  get window() {
    return device.window;
  },
  get pixelRatio() {
    return device.pixelRatio;
  },
  get settings() {
    return device.settings;
  },
};

/** Connects to the service's push channel without a network. */
function connect(listener: HostSocketListener): HostSocket {
  let closed = false;
  const lose = () => {
    if (!closed) listener.onClose();
    closed = true;
  };
  const connection = developmentService().then(({ push }) => {
    const opened = push.open({ send: (text) => !closed && listener.onMessage(text), close: lose });
    if (!closed) listener.onOpen();
    return opened;
  });
  return {
    send(text) {
      if (!closed) connection.then((opened) => opened.receive(text));
      return !closed;
    },
    close() {
      closed = true;
      connection.then((opened) => opened.close());
    },
  };
}
