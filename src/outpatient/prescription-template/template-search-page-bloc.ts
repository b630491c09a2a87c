/*
 * Keeps the state of the template search and loads what it shows. Requests become events, whose
 * handlers change the inner state and then signal `loads`. One subscription turns each signal into
 * a call of load, which reads the inner state at that moment, and merges the partial state it
 * answers. A newer signal replaces an older one, so a late answer cannot overwrite newer content.
 * Previewing a template runs apart from this and ends by closing the page with the chosen forms.
 */
import { of, Subject, switchMap, timer } from "rxjs";
import { errorSummary } from "@/base-business/error-text";
import { showConfirmDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { OneRequest } from "@/base-ui/toast/one-request";
import { actionEvent, BlocEvent } from "@/bloc/bloc";
import { DeferredUpdateBloc } from "@/bloc/working-state-bloc";
import type { PrescriptionTemplateCategory } from "../data/prescription/prescription-templates";
import type { TemplateSearchOptions } from "../invoice/bloc/sheet-pages";
import { OutpatientPrescriptionTemplatePreviewDialog } from "./outpatient-prescription-template-preview-dialog";
import { type TemplateCatalogue, type TemplateEntry, templateCatalogue } from "./template-catalogue";

class _EventReloadData extends BlocEvent {}
class _EventLoadMore extends BlocEvent {}
class _EventSearchText extends BlocEvent {
  constructor(readonly value: string) {
    super();
  }
}
class _EventUpdateFolderList extends BlocEvent {
  constructor(
    readonly category: PrescriptionTemplateCategory | undefined,
    readonly path: readonly TemplateEntry[],
  ) {
    super();
  }
}
class _EventPreviewTemplate extends BlocEvent {
  constructor(readonly template: TemplateEntry) {
    super();
  }
}

export class State {
  /** what is searched for; empty: the folders are shown */
  keyword = "";
  /** the category whose folders are shown; without it, the categories are shown */
  category?: PrescriptionTemplateCategory | undefined;
  /** the opened folders, from the top down */
  path: readonly TemplateEntry[] = [];
  /** what was found, or is in the open folder */
  searchTemplates: readonly TemplateEntry[] = [];
  hasMore = false;
  /** the next page of search results to load */
  nextPage = 0;
  loading = false;
  loadError?: unknown;

  /**
   * The copy is shallow and shares its arrays with the original. So the lists are replaced by new
   * ones and never changed in place.
   */
  clone(): State {
    return Object.assign(new State(), this);
  }
}

/** Finds a template by its folder or its name, and hands back what the doctor takes of it. */
export class OutpatientPrescriptionTemplateSearchPageBloc extends DeferredUpdateBloc<State> {
  protected readonly innerState = new State();
  private readonly catalogue: TemplateCatalogue;
  private readonly slowStep = new OneRequest(this);
  private readonly loads = new Subject<void>();

  constructor(private readonly options: TemplateSearchOptions) {
    super();
    this.catalogue = templateCatalogue(options.templateType);
    // A search waits 200 ms, so that quick typing leads to one request, while folders load without
    // a pause. The outer switchMap drops both a waiting timer and the answer of a running load.
    this.loads
      // only the latest request is shown
      .pipe(switchMap(() => (this.innerState.keyword ? timer(200) : of(0)).pipe(switchMap(() => this.load()))))
      .subscribe((loaded) => {
        Object.assign(this.innerState, loaded, { loading: false });
        this.update();
      })
      .addToDisposableBag(this);
  }

  /** The empty text leads back to the categories. */
  requestSearchText(value: string): void {
    void this.dispatch(new _EventSearchText(value));
  }
  requestLoadMore(): void {
    void this.dispatch(new _EventLoadMore());
  }
  requestReloadData(): void {
    void this.dispatch(new _EventReloadData());
  }
  /** Opens the last folder of the path. Without a category, shows the categories. */
  requestOpenFolder(category?: PrescriptionTemplateCategory, path: readonly TemplateEntry[] = []): void {
    void this.dispatch(new _EventUpdateFolderList(category, path));
  }
  requestPreviewTemplate(template: TemplateEntry): void {
    void this.dispatch(new _EventPreviewTemplate(template));
  }

  @actionEvent(_EventSearchText)
  protected _mapEventSearchText({ value: keyword }: _EventSearchText): void {
    // A search covers all categories, so the open folder is given up. Clearing the text therefore
    // leads to the categories and not back to that folder.
    Object.assign(this.innerState, { keyword, category: undefined, path: [] });
    this.loadAgain();
  }

  @actionEvent(_EventUpdateFolderList)
  protected _mapEventUpdateFolderList({ category, path }: _EventUpdateFolderList): void {
    Object.assign(this.innerState, { category, path });
    this.loadAgain();
  }

  @actionEvent(_EventReloadData)
  protected _mapEventReloadData(): void {
    this.loadAgain();
  }

  @actionEvent(_EventLoadMore)
  protected _mapEventLoadMore(): void {
    const { loading, hasMore } = this.innerState;
    // The end of the list can be reached again while a page is on its way. Without this check the
    // running load would be dropped and started anew.
    if (!loading && hasMore) this.startLoading();
  }

  private loadAgain(): void {
    // Must happen before loading, because load adds its search results to the known ones and asks
    // for nextPage. Otherwise results of the old keyword would stay in front.
    Object.assign(this.innerState, { searchTemplates: [], hasMore: false, nextPage: 0 });
    this.startLoading();
  }

  private startLoading(): void {
    const { keyword, category } = this.innerState;
    // At the categories there is nothing to wait for, so loading stays false. The signal is sent
    // even then, because it drops a load that is still running.
    Object.assign(this.innerState, { loading: keyword !== "" || category !== undefined, loadError: undefined });
    this.update();
    this.loads.next();
  }

  private async load(): Promise<Partial<State>> {
    const { keyword, category, path, nextPage, searchTemplates: known } = this.innerState;
    // Errors are turned into state here. One that got out would end the subscription in the
    // constructor, and later requests would load nothing.
    try {
      if (keyword) {
        const { list, hasMore } = await this.catalogue.search(keyword, nextPage);
        // If page 0 brings 30 entries and page 1 another 12, the list grows to 42 and nextPage
        // goes from 0 to 1 to 2.
        return { searchTemplates: [...known, ...list], hasMore, nextPage: nextPage + 1 };
      }
      if (category === undefined) return {};
      // An empty path has no last folder, so the id is undefined and the top of the category is
      // listed.
      return { searchTemplates: await this.catalogue.list(category, path.at(-1)?.id) };
    } catch (loadError) {
      // The known entries, hasMore and nextPage stay as they are, so loading more after a failure
      // asks for the same page again.
      return { loadError };
    }
  }

  @actionEvent(_EventPreviewTemplate)
  protected async _mapEventPreviewTemplate({ template: { id = "" } }: _EventPreviewTemplate): Promise<void> {
    try {
      const template = await this.slowStep.load("正在加载", () => this.catalogue.load(id));
      if (!template) return;
      // The dialog gets the search's own options, so its filter and its handling of the air
      // pharmacy match the caller's.
      const chosen = await OutpatientPrescriptionTemplatePreviewDialog.show({ ...this.options, template });
      if (!chosen) return;
      // Counted only once something was chosen, so a look at the preview does not raise a
      // template's place in later searches.
      this.catalogue.countUse(id);
      closePageOf(this, chosen);
    } catch (error) {
      await showConfirmDialog("加载失败", errorSummary(error));
    }
  }
}
