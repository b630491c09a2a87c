/*
 * Draws the page for managing quick replies and turns the user's taps into requests to its bloc.
 * The constructor hands the props to the bloc, and from then on drawing relies on `currentState`
 * alone. Nothing is changed here directly: the app bar button, the list and the bottom bar call
 * the bloc, which publishes the state for the next drawing.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import type { CommonReplyMsgType } from "@/outpatient/data/online/im-codes";
import type { CommonReplyCategory } from "../data/common-reply";
import { QuickReplayContent } from "./quick-replay-content";
import { QuickReplaySettingPageBloc } from "./quick-replay-setting-page-bloc";

interface QuickReplaySettingPageProps {
  type: CommonReplyMsgType;
  categories: CommonReplyCategory[];
  /**
   * Only the category shown at first; afterwards the bloc keeps the choice.
   */
  currentSelect: number;
}

/** Where an employee keeps his ready-made replies. A tap on one changes it. */
export class QuickReplaySettingPage extends BaseBlocPage<QuickReplaySettingPageBloc, QuickReplaySettingPageProps> {
  constructor(props: QuickReplaySettingPageProps) {
    super(props);
    this.bloc = new QuickReplaySettingPageBloc(props.type, props.categories, props.currentSelect);
  }

  override getAppBarTitle(): string {
    return "管理快捷回复";
  }

  override getRightAppBarIcons(): ReactNode[] {
    // The label names what a tap will do: "完成" while editing, otherwise "编辑".
    const { editMode } = this.bloc.currentState;
    return [
      <AppBarButton key="edit" text={editMode ? "完成" : "编辑"} onClick={() => this.bloc.requestToggleEditMode()} />,
    ];
  }

  override renderContent(): ReactNode {
    const { bloc } = this;
    // `editMode` decides only whether the content gets a handler for deleting. The handler for
    // changing a reply is passed in both modes.
    const { categories, currentSelect, editMode } = bloc.currentState;
    return (
      <View style={{ flex: 1 }}>
        <QuickReplayContent
          categories={categories}
          currentSelect={currentSelect}
          onCategoryChanged={(index) => bloc.requestUpdateCategoryIndex(index)}
          onTap={(reply) => bloc.requestModifyMessage(reply)}
          onDeleteTap={editMode ? (reply) => bloc.requestDeleteMsg(reply) : undefined}
        />
        {BottomSheetHelper.createBottomBar({ text: "新增快捷回复", onClick: () => bloc.requestAddQuickReply() })}
      </View>
    );
  }
}
