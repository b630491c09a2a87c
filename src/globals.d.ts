// What every script engine offers and the language library leaves out. No browser API belongs here.
type TimerId = number & { readonly __timer: unique symbol };
declare function setTimeout(handler: (...args: never[]) => void, timeout?: number): TimerId;
declare function clearTimeout(id: TimerId | undefined): void;
declare function setInterval(handler: (...args: never[]) => void, timeout?: number): TimerId;
declare function clearInterval(id: TimerId | undefined): void;
declare function queueMicrotask(callback: () => void): void;
