/*
 * Lets the user type the result of a follow-up or fill it in from a template, and hands the text
 * back when the page is popped. The current text lives in `result`: typing and choosing a template
 * both write it, and "完成" returns it. Going back compares it with the text passed in and asks
 * before changes are lost. Saving the text as a template is a separate request that leaves the
 * page open.
 */
import { View } from "@host";
import { createRef, type ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { DialogIndex, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { ShowInputDialog } from "@/base-ui/dialog/input-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { ToolBar, ToolBarButtonStyle2 } from "@/base-ui/tool-bar/tool-bar";
import { RevisitAgent } from "@/data/revisit/revisit-agent";
import type { RevisitTemplateType } from "@/data/revisit/revisit-codes";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { RevisitResultTemplateSelectPanel } from "./revisit-result-template-select-panel";

interface Props {
  content?: string | undefined;
  type: RevisitTemplateType;
}

/** Edits the result of a follow-up. Returns the text. */
export class RevisitResultInputPage extends BasePage<Props> {
  /**
   * A plain field rather than state, so typing doesn't render the page again from here.
   */
  private result = this.props.content ?? "";
  private readonly input = createRef<KivTextInput>();
  private readonly saving = new SureRequest();

  override getAppBarTitle(): string {
    return "随访结果";
  }
  override getBackgroundColor(): string {
    return Colors.white;
  }
  override getRightAppBarIcons(): ReactNode[] {
    // Returns the text even if it is empty or unchanged. The page doesn't store it, so that is up
    // to the caller.
    return [<AppBarButton key="finish" text="完成" onClick={() => KIVNavigator.pop(this.result)} />];
  }

  override onBackClick(): void {
    void this.leave();
  }

  override hasUnsavedWork(): boolean {
    // Typing something and deleting it again counts as no change. The fallback to "" must match
    // the one in `result`, or an untouched page without content would ask before closing.
    return this.result !== (this.props.content ?? "");
  }

  private async leave(): Promise<void> {
    if (this.hasUnsavedWork()) {
      const answer = await showQueryDialog("确认退出编辑吗？", "你填写的内容尚未保存，确定要离开吗 ？");
      // Any other answer, including none, keeps the page open with the text as it is.
      if (answer !== DialogIndex.positive) return;
    }
    closePageOf(this);
  }

  private readonly chooseTemplate = async (): Promise<void> => {
    const template = await RevisitResultTemplateSelectPanel.show(this.props.type);
    if (template) {
      // The template replaces the whole text, it isn't added to it. The input takes `defaultValue`
      // just at the start, so the new text must also be set through the ref.
      this.result = template.content ?? "";
      this.input.current?.setValue(this.result);
    }
    // Runs without a choice too, so the user can go on typing after closing the panel.
    this.input.current?.focus();
  };

  private readonly saveTemplate = async (): Promise<void> => {
    // Holds on to the text of this moment, because `this.result` could change during the waits
    // below. The name dialog, the request and the look-up then all belong to the same text.
    const { result: content } = this;
    if (!content.trim()) return;
    const name = await ShowInputDialog.show({ title: "保存为随访结果模板", placeholder: "输入模板名称" });
    if (!name) return;
    const { type } = this.props;
    try {
      // Turned into true so that the check of `saved` doesn't depend on what the request returns.
      const save = () => RevisitAgent.postSaveTemplate({ content, type, name }).then(() => true);
      const lookUp = async () => {
        const { result = [] } = (await RevisitAgent.getRevisitResultTemplate({ type, limit: 100 })) ?? {};
        // Recognises the template by both name and content, among at most 100 of this type.
        // Without a match the result is undefined, not false.
        return result.some((template) => template.name === name && template.content === content) || undefined;
      };
      const saved = await this.saving.once("正在保存", save, lookUp);
      if (saved) void Toast.show("保存成功", { success: true });
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  };

  override renderContent(): ReactNode {
    return (
      <View style={KIVStyles.flex1}>
        <KivTextInput
          ref={this.input}
          multiline
          autoFocus
          defaultValue={this.result}
          placeholder="请输入随访结果"
          onChangeText={(text) => {
            this.result = text;
          }}
          style={{ ...KIVStyles.listHorizontalMargin, flex: 1, marginTop: Sizes.dp12 }}
        />
        <ToolBar hideWhenKeyboardShow={false}>
          <ToolBarButtonStyle2 text="选择模板" onClick={() => void this.chooseTemplate()} />
          <ToolBarButtonStyle2 text="存为模板" onClick={() => void this.saveTemplate()} />
        </ToolBar>
      </View>
    );
  }
}
