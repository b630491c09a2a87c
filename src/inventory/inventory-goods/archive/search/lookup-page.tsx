/*
 * Shows the search field and the hits of a `LookupBloc`, leaving the look of a hit and the text
 * for no hits to the subclass. Typed text goes to the bloc, and the content is drawn from the
 * bloc's current state.
 */
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { HintBar } from "@/base-ui/views/hint-bar";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { Colors } from "@/theme/colors";
import type { LookupBloc } from "./lookup-bloc";

/** A page with a search field and its results. */
export abstract class LookupPage<Hit, B extends LookupBloc<Hit>, P> extends BaseBlocPage<B, P> {
  /**
   * Hits are rendered from an array, so the element returned needs a `key`.
   */
  protected abstract renderHit(hit: Hit): ReactNode;
  protected abstract readonly emptyText: string;

  override getBackgroundColor(): string {
    return Colors.white;
  }

  protected renderSearchBar(placeholder: string, firstText: string | undefined, rightPart?: ReactNode): ReactNode {
    return (
      <AppSearchBar
        autoFocus
        placeholder={placeholder}
        defaultValue={firstText}
        onChangeText={(text) => void this.bloc.requestModifyKeyword(text)}
        rightPart={rightPart}
      />
    );
  }

  override renderContent(): ReactNode {
    const { hitList, loading, loadError } = this.bloc.currentState;
    // "Nothing found" is shown only after a search that succeeded. During the first search the
    // list is just empty, and after a failure the bar for trying again stands above the hits that
    // are left.
    if (hitList.length === 0 && !loading && !loadError) return <KivEmptyItemView type="search" tips={this.emptyText} />;
    return (
      <>
        {loadError && (
          <HintBar
            isError
            text={`${errorSummary(loadError)}，点击重试`}
            onClick={() => void this.bloc.requestReload()}
          />
        )}
        <KivScrollView style={{ flex: 1 }}>{hitList.map((hit) => this.renderHit(hit))}</KivScrollView>
      </>
    );
  }
}
