/*
 * Shows the prepared texts of one type in a bottom panel and returns the one that is tapped.
 * `show` opens the panel, and a tap pops it with the template, which becomes the result of the
 * promise. The rows come from a `PagedList` owned by the component, which renders again when the
 * list reports a change.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { PagedList } from "@/bloc/paged-list";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import type { RevisitTemplateType } from "@/data/revisit/revisit-codes";
import type { RevisitTemplateDetail } from "@/data/revisit/revisit-records";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";

interface Props {
  type: RevisitTemplateType;
}

/** Lets the user choose a prepared text for the result. Returns the chosen one. */
export class RevisitResultTemplateSelectPanel extends BaseComponent<Props> {
  /**
   * The promise can yield undefined, so a caller has to check for a template before using it.
   */
  static show(type: RevisitTemplateType): Promise<RevisitTemplateDetail | undefined> {
    return showBottomPanel<RevisitTemplateDetail>(<RevisitResultTemplateSelectPanel type={type} />, {
      topMaskHeight: Sizes.dp160,
    });
  }

  /**
   * Turned off at unmount, so that an answer arriving after the panel was closed doesn't call
   * `forceUpdate` on a component that is gone.
   */
  private isOpen = true;
  /**
   * Loads 10 templates at a time and reads the type from the props at each load. A missing answer
   * counts as a page without rows. Creating the list here asks for nothing yet.
   */
  private readonly list = new PagedList<RevisitTemplateDetail>(
    async (offset, limit) => {
      const { type } = this.props;
      const { result = [], totalCount } = (await RevisitAgent.getRevisitResultTemplate({ type, offset, limit })) ?? {};
      return { rows: result, totalCount };
    },
    () => this.isOpen && this.forceUpdate(),
    10,
  );

  override componentDidMount(): void {
    super.componentDidMount();
    // The first load waits for the mount because the list reports its changes through
    // `forceUpdate`, which has no effect on a component that isn't mounted.
    void this.list.reload();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.isOpen = false;
  }

  /**
   * A tap returns the whole template, not just its text, so the caller picks out `content` and
   * must allow for its being absent.
   */
  private readonly renderRow = (template: RevisitTemplateDetail): ReactNode => (
    <KivView
      style={{
        ...KIVStyles.bottomLine,
        gap: Sizes.dp4,
        paddingHorizontal: Sizes.listHorizontalMargin,
        paddingVertical: Sizes.dp12,
      }}
      onClick={() => KIVNavigator.pop(template)}
    >
      <KivText style={TextStyles.t16MT1}>{template.name}</KivText>
      <KivText style={TextStyles.t14NT2}>{template.content}</KivText>
    </KivView>
  );

  override render(): ReactNode {
    return (
      <View style={{ flex: 1, backgroundColor: Colors.white }}>
        {BottomSheetHelper.createTitleBar("选择随访模板")}
        <PagedListView list={this.list} renderRow={this.renderRow} keyOf={({ id }) => id!} emptyText="暂无模板" />
        <SafeAreaBottomView />
      </View>
    );
  }
}
