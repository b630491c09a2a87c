/** The clinic that the service plays: one store for each area, made when first asked for. */
export class World {
  private readonly stores = new Map<StoreClass<object>, object>();

  store<T extends object>(type: StoreClass<T>): T {
    let store = this.stores.get(type) as T | undefined;
    if (!store) {
      store = new type(this);
      this.stores.set(type, store);
    }
    return store;
  }
}

export type StoreClass<T> = new (world: World) => T;
