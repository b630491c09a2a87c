/*
 * Shows the rows of a goods and scrolls to one of them when the state asks for it. Each state from
 * the bloc rebuilds the rows, while the scroll view around them stays in place. Prices and
 * insurance appear only for goods they apply to, so a change of type can add or remove whole
 * groups.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { delay, filter } from "rxjs";
import { BaseComponent } from "@/base-ui/base-component";
import { RowGroup } from "@/base-ui/settings/form-rows";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocBuilder } from "@/bloc/bloc-builder";
import { Sizes } from "@/theme/sizes";
import type { ArchiveBloc } from "./archive-bloc";
import { ArchiveFields } from "./archive-fields";
import { isForSale, isInsurable } from "./archive-rules";
import { nameRows, specRows, typeRows } from "./basic-rows";
import { classRows } from "./class-rows";
import { insuranceRows } from "./insurance-rows";
import { priceRows } from "./price-rows";

/** The time until the keyboard is hidden. */
const scrollDelayMs = 300;

interface Props {
  /** owned by the parent, which must always pass the same one */
  bloc: ArchiveBloc<any>;
  /** undefined if the type can't be changed */
  chooseType?: () => Promise<void>;
  /** more rows, after the spec */
  renderMore?: (() => ReactNode) | undefined;
}

/** The form with all rows of a goods. */
export class ArchiveForm extends BaseComponent<Props> {
  private readonly scrollView = createRef<KivScrollView>();

  override componentDidMount(): void {
    super.componentDidMount();
    const { bloc } = this.props;
    // Subscribed once, on mounting, so a bloc passed later would never be heard here. The focus
    // key is read after the delay and not taken from the state that started it: if two checks fail
    // within 300 ms, both scrolls go to the row of the later one.
    bloc.state
      .pipe(
        filter(({ scrollsToFocus }) => scrollsToFocus),
        delay(scrollDelayMs),
      )
      .subscribe(() =>
        this.scrollView.current?.scrollChildToVisible(bloc.currentState.focusKey ?? "", "firstChild", "lastChild"),
      )
      .addToDisposableBag(this);
  }

  override render(): ReactNode {
    // The two named views mark the ends of the content for `scrollChildToVisible`, so their names
    // must match the ones passed there.
    return (
      <KivScrollView ref={this.scrollView} style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
        <View scrollName="firstChild" style={{ height: Sizes.dp8 }} />
        <BlocBuilder bloc={this.props.bloc} condition={() => true} build={() => this.renderGroups()} />
        <View scrollName="lastChild" style={{ height: Sizes.dp16 }} />
      </KivScrollView>
    );
  }

  private renderGroups(): ReactNode {
    const { bloc, chooseType, renderMore } = this.props;
    // Made anew for each build, because it reads the state and the faults only when it is created.
    const fields = new ArchiveFields(bloc);
    return (
      <>
        <RowGroup rows={[...typeRows(fields, chooseType), ...nameRows(fields)]} />
        <RowGroup title="规格" rows={specRows(fields)} />
        {renderMore?.()}
        <RowGroup title="分类" rows={classRows(fields)} />
        {isForSale(fields.goods) && <RowGroup title="定价" rows={priceRows(fields)} />}
        {isInsurable(fields.goods) && <RowGroup title="医保" rows={insuranceRows(fields)} />}
      </>
    );
  }
}
