/*
 * Lets the user pick a source in two columns. The bloc loads the types and holds the source chosen
 * so far, and each of its states redraws both columns. A tap on the left either finishes the
 * dialog or fills the right column, where a tap on a person or choice finishes it. The bloc closes
 * the sheet with the answer, so nothing here does so itself.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { pxToDp, UiUtils } from "@/base-ui/utils/ui-utils";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { SearchableList } from "@/base-ui/widgets/selection/searchable-list";
import { BlocBuilder } from "@/bloc/bloc-builder";
import type { PatientSource } from "@/data/patient/patient";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import type { PatientSourceNode } from "@/user-center/clinic-settings-agent";
import { CustomerRows, SourceRow, SourceTypeRow, Waiting } from "./patient-source-rows";
import {
  kindsWithPeople,
  type LoadSourceTypes,
  PatientSourceTypeSelectDialogBloc,
  type SourceParty,
  SourceType,
  type State,
} from "./patient-source-type-select-dialog-bloc";

/** removes the source that was chosen before */
const noSource: PatientSourceNode = { id: "", name: "不指定" };

/** Asks how a patient came to the clinic: the type on the left, its persons or choices on the right. */
export class PatientSourceTypeSelectDialog extends BaseComponent<{
  source: PatientSource | undefined;
  loadTypes: LoadSourceTypes | undefined;
}> {
  /**
   * Answers with the source, which has no id if the user chose none; undefined when the dialog is closed. With
   * `loadTypes` it offers other sources than those of patients' files.
   */
  static show(source: PatientSource | undefined, loadTypes?: LoadSourceTypes): Promise<PatientSource | undefined> {
    return showBottomSheet<PatientSource>(<PatientSourceTypeSelectDialog source={source} loadTypes={loadTypes} />);
  }

  /**
   * Both props may be undefined, in which case the bloc's default parameters apply: an empty
   * source and the clinic's own source types. They are read once, so props changed later don't
   * reach the bloc.
   */
  private readonly bloc = new PatientSourceTypeSelectDialogBloc(this.props.source, this.props.loadTypes);

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // The dialog created the bloc, so it must dispose of it; the bloc's subscription to the
    // customer search would otherwise outlive the sheet.
    this.bloc.dispose();
  }

  override render(): ReactNode {
    // The height doesn't depend on the content, so the sheet keeps its size while types load and
    // the right column changes.
    const height = Math.min(UiUtils.getScreenHeight(), pxToDp(548)) - Sizes.dp48;
    return (
      <View style={{ ...KIVStyles.panelTopStyle, flexShrink: 1, overflow: "hidden" }}>
        {BottomSheetHelper.createTitleBar("来源推荐")}
        <View style={{ flexDirection: "row", height, flexShrink: 1 }}>
          <BlocBuilder bloc={this.bloc} build={(state) => this.renderColumns(state)} />
        </View>
        <SafeAreaBottomView />
      </View>
    );
  }

  private renderColumns({ sourceTypes, loadError, currentSource, customers, round }: State): ReactNode {
    const { bloc } = this;
    // Missing types mean loading or failure, and `loadError` tells which. A retry clears the error
    // first, so the spinner returns.
    if (!sourceTypes) return <Waiting error={loadError} onRetry={() => bloc.requestInit()} />;
    // The entry for no source is offered only if there is one to remove. It has no children and
    // doesn't name persons, so a tap on it closes the dialog at once with an empty id.
    const types = this.props.source?.id ? [noSource, ...sourceTypes] : sourceTypes;
    // The current source may bear the id of a type or of one of its choices. If type 1 has a
    // choice 11, a source with the id 11 marks type 1.
    const isChosen = ({ id, children }: PatientSourceNode) =>
      id === currentSource.id || !!children?.some((choice) => choice.id === currentSource.id);
    // Taking the first match marks one type at most. The search runs over `sourceTypes`, so the
    // entry for no source is never marked.
    const chosen = sourceTypes.find(isChosen);
    // With `round` as its key the right column is built anew at each tap on a type that has
    // choices. This empties its search box, in step with the bloc, which resets the keyword and
    // the customers at the same time.
    return (
      <>
        <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
          {types.map((type) => (
            <SourceTypeRow
              key={type.id}
              type={type}
              isChosen={type === chosen}
              onClick={() => bloc.requestSelectPrimaryType(type)}
            />
          ))}
        </KivScrollView>
        <View key={round} style={{ flex: 1, borderLeftWidth: Sizes.dpHalf, borderColor: Colors.dividerLineColor }}>
          {chosen && this.renderChoices(chosen, currentSource, customers)}
        </View>
      </>
    );
  }

  /**
   * `sourceFrom` holds the id of the person or choice behind the source, so it is compared with
   * the ids in the right column, whereas the source's own id marks the left one.
   */
  private renderChoices(type: PatientSourceNode, { sourceFrom }: PatientSource, customers: State["customers"]) {
    const { bloc } = this;
    const choose = (choice: SourceParty) => bloc.requestSelectSubtype(choice);
    const { name, children = [] } = type;
    // This case must come before the next one, as `kindsWithPeople` contains customers too. They
    // are searched for by the service, not filtered from `children`.
    if (name === SourceType.CUSTOMER_ADVISE)
      return (
        <>
          <AppSearchBar
            showBackIcon={false}
            placeholder="搜索顾客"
            onChangeText={(keyword) => bloc.requestSearchCustomerName(keyword)}
          />
          <CustomerRows found={customers} onChoose={choose} />
        </>
      );
    // These persons are already loaded, so the list is filtered on the spot, by name or by either
    // of the two other spellings.
    if (kindsWithPeople.includes(name))
      return (
        <SearchableList<PatientSourceNode>
          entries={children}
          placeholder="搜索姓名"
          searchTexts={(person) => [person.name, person.namePy, person.namePyFirst]}
          getKey={(person) => person.id}
          text={(person) => person.name}
          isChosen={(person) => person.id === sourceFrom}
          onChoose={choose}
        />
      );
    // The remaining types have plain choices. A type without any can still be marked by the source
    // given at the start; its column then stays empty.
    return (
      <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
        {children.map((choice) => (
          <SourceRow
            key={choice.id}
            text={choice.name}
            isChosen={choice.id === sourceFrom}
            onClick={() => choose(choice)}
          />
        ))}
      </KivScrollView>
    );
  }
}
