/*
 * Presents the treatments as a searchable list with tick boxes. Callers open it with `show` and
 * wait for the answer, which arrives when the bloc closes the page. Typing, ticking and confirming
 * are sent to the bloc, and the list, the ticks and the count on the button are drawn from its
 * current state. Nothing is chosen or filtered in the page itself.
 */
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { KivListView } from "@/base-ui/list/kiv-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { TickSelectedBox } from "@/base-ui/settings/radio-box";
import { AppSearchBar } from "@/base-ui/views/app-search-bar";
import { KivEmptyItemView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { RegistrationType } from "../data/registration-codes";
import type { RegistrationProduct } from "../data/registration-records";
import { DentistrySearchProjectBloc, type SearchProjectOptions } from "./dentistry-search-project-bloc";

/** Lets the user choose the treatments for an appointment. Answers with all chosen ones. */
export class DentistrySearchProject extends BaseBlocNetworkPage<DentistrySearchProjectBloc, SearchProjectOptions> {
  /**
   * Fills in the outpatient type if the caller gives none, because the bloc requires one for its
   * query. The promise may yield `undefined`, which callers must keep apart from an empty array,
   * the answer when the user confirms without any choice.
   */
  static show({
    registrationType = RegistrationType.outpatientRegistration,
    ...options
  }: Partial<SearchProjectOptions>): Promise<RegistrationProduct[] | undefined> {
    return KIVNavigator.navigateToPage<RegistrationProduct[]>(
      <DentistrySearchProject {...options} registrationType={registrationType} />,
    );
  }

  constructor(props: SearchProjectOptions) {
    super(props);
    // Creating the bloc already starts the loading, so no further call is needed to fill the page.
    this.bloc = new DentistrySearchProjectBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    BlocHelper.connectLoadingStatus(this.bloc, this);
  }

  override pageName(): string {
    return "选择项目";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override reloadData(): void {
    // Goes through the same event as the first load, so a retry keeps what was ticked.
    this.bloc.requestInit();
  }

  /**
   * The number on the button counts all choices, including those that the keyword hides at the
   * moment. Confirming is possible with 0 as well, which is how earlier choices can be cleared.
   */
  override getAppBar(): ReactNode {
    return (
      <AppSearchBar
        placeholder="输入项目名称"
        autoFocus
        onChangeText={(keyword) => this.bloc.requestSearch(keyword)}
        rightPart={
          <AppBarButton
            text={`确定(${this.bloc.currentState.selectProduct.size})`}
            width={Sizes.dp64}
            onClick={() => this.bloc.requestConfirm()}
          />
        }
      />
    );
  }

  override renderContent(): ReactNode {
    // `productList` filters anew on each access, so it is read once. The keys and the rows then
    // refer to the same array.
    const { productList, selectProduct } = this.bloc.currentState;
    // Appears both when the keyword matches nothing and when there are no treatments at all.
    if (productList.length === 0) return <KivEmptyItemView type="search" tips="没有找到项目" />;
    // The tick is looked up by id and not by object, so choices handed in by the caller are
    // recognised in the freshly loaded list. A duration of 0 is left out like a missing one, and
    // the `!!` keeps the bare number from being rendered.
    return (
      <KivListView
        dataSource={productList}
        getRowKey={(index) => productList[index]?.id ?? ""}
        renderRow={(product) => (
          <KivView
            continuousClick
            style={{
              ...KIVStyles.rowAlignCenter,
              ...KIVStyles.bottomLine,
              gap: Sizes.dp12,
              minHeight: Sizes.listItemHeight,
              marginHorizontal: Sizes.listHorizontalMargin,
            }}
            onClick={() => this.bloc.requestChangeSelectState(product)}
          >
            <TickSelectedBox check={selectProduct.has(product.id)} />
            <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{product.displayName}</KivText>
            {!!product.serviceDuration && (
              <KivText style={TextStyles.t14NT3}>{`${product.serviceDuration}分钟`}</KivText>
            )}
          </KivView>
        )}
      />
    );
  }
}
