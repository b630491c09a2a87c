import { PushHub } from "../push";

export interface WorldSettings {
  /** Decrypts the passwords that clients send; without it they are refused. */
  passwordKey?: string | undefined;
  /** Given: every request must carry a signature made with it. */
  signKey?: string | undefined;
  /** password of all example people; without it they sign in by SMS code only */
  examplePassword?: string | undefined;
  /** milliseconds since 1970; tests move it */
  now(): number;
  log(line: string): void;
  sendSms(mobile: string, text: string): void;
}

/** The clinic that the service plays: one store for each area, made when first asked for. */
export class World {
  readonly push: PushHub = new PushHub(this);
  private readonly stores = new Map<StoreClass<object>, object>();

  constructor(readonly settings: WorldSettings) {}

  store<T extends object>(type: StoreClass<T>): T {
    let store = this.stores.get(type) as T | undefined;
    if (!store) {
      store = new type(this);
      this.stores.set(type, store);
    }
    return store;
  }

  now(): Date {
    return new Date(this.settings.now());
  }
}

export type StoreClass<T> = new (world: World) => T;
