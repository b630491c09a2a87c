type Load = (...module: unknown[]) => Promise<unknown>;

/** The part of Vitest that loads modules. */
interface Loader {
  evaluatedModules: object;
  concurrentModuleNodePromises: Map<string, unknown>;
  cachedModule: Load;
  cachedRequest: Load;
  import(path: string): Promise<unknown>;
}

declare const __vitest_mocker__: { moduleRunner: Loader };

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
    this.loader = Object.assign(Object.create(shared), {
      evaluatedModules: new (shared.evaluatedModules.constructor as new () => object)(),
      concurrentModuleNodePromises: new Map(),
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
