import { PushHub } from "../push";

export interface WorldSettings {
  /** The key to decrypt passwords from clients. Without it, passwords are refused. */
  passwordKey?: string | undefined;
  /** If set, every request must be signed with this key. */
  signKey?: string | undefined;
  /** password of all example people; without it they sign in by SMS code only */
  examplePassword?: string | undefined;
  /** milliseconds since 1970; tests move it */
  now(): number;
  log(line: string): void;
  sendSms(mobile: string, text: string): void;
}

/** The state of the service. It has one store for each area, which is created when it is first needed. */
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
