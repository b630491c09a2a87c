type Load = (...module: unknown[]) => Promise<unknown>;

/** The part of Vitest that loads modules. */
interface Loader {
  evaluatedModules: object;
  concurrentModuleNodePromises: Map<string, unknown>;
  cachedModule: Load;
  cachedRequest: Load;
  transport: {
    invoke(method: string, request: [path: string, importer?: string, options?: { cached?: boolean }]): any;
  };
  import(path: string): Promise<unknown>;
}

declare const __vitest_mocker__: { moduleRunner: Loader };

/** what Vitest has answered for each module; every phone needs them all */
const fetched = new Map<string, Promise<object>>();

/**
 * Loads the client with modules of its own, so that several clients run side by side. `vi.resetModules` isn't enough:
 * pages that load later would join the newest client.
 */
export class OwnModules {
  private pending = 0;
  private readonly loader: Loader;

  constructor() {
    const { moduleRunner: shared } = __vitest_mocker__;
    const counted =
      (load: Load): Load =>
      (...module) => {
        this.pending++;
        return load.apply(this.loader, module).finally(() => this.pending--);
      };
    const invoke: Loader["transport"]["invoke"] = async (method, request) => {
      const [path, , options] = request;
      if (method !== "fetchModule") return shared.transport.invoke(method, request);
      if (options?.cached) return { cache: true };
      const known = fetched.get(path) ?? shared.transport.invoke(method, request);
      fetched.set(path, known);
      return { ...(await known) };
    };
    this.loader = Object.assign(Object.create(shared), {
      evaluatedModules: new (shared.evaluatedModules.constructor as new () => object)(),
      concurrentModuleNodePromises: new Map(),
      transport: Object.assign(Object.create(shared.transport), { invoke }),
      cachedModule: counted(shared.cachedModule),
      cachedRequest: counted(shared.cachedRequest),
    });
  }

  /** whether a page still loads */
  get isLoading(): boolean {
    return this.pending > 0;
  }

  load<T>(path: string): Promise<T> {
    return this.loader.import(path) as Promise<T>;
  }
}
