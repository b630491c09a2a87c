/*
 * Keeps the content of an editor as a named template. The page gets the content and the catalogue
 * as props, and collects the texts in one plain object and the folder in a field, neither of which
 * is React state. Finishing trims the texts, hands a new template to keepTemplate and closes the
 * page only if something was saved. Going back takes another way, which asks first if a typed text
 * would be lost.
 */
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { DialogIndex, showConfirmDialog, showQueryDialog } from "@/base-ui/dialog/confirm-dialog";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BasePage } from "@/base-ui/pages/base-page";
import { ListSettingItem, type ListSettingItemProps, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { SureRequest } from "@/base-ui/toast/sure-request";
import { Toast } from "@/base-ui/toast/toast";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import {
  OutpatientTemplateType,
  PrescriptionTemplate,
  PrescriptionTemplateCategory,
  type PrescriptionTemplateInfo,
  type PrescriptionTemplatesFolderTreeItem,
} from "@/outpatient/data/prescription/prescription-templates";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { keepTemplate } from "../../prescription-template/keep-template";
import { CategorySelectPanel } from "./category-select-panel";

interface Props {
  templateInfo: PrescriptionTemplateInfo;
  templateType: OutpatientTemplateType;
  /** the catalogue in which the template is saved */
  categoryType: PrescriptionTemplateCategory;
}

interface Texts {
  name: string;
  /** 功用 */
  effect: string;
  /** 主治 */
  majorDisease: string;
}

/** Saves an editor's content as one of the doctor's own templates. */
export class SaveTemplateDialog extends BasePage<Props> {
  /** Ends when the page is closed, whether the template was saved or not. */
  static show(
    templateInfo: PrescriptionTemplateInfo,
    templateType = OutpatientTemplateType.prescription,
    categoryType = PrescriptionTemplateCategory.personal,
  ): Promise<void> {
    return KIVNavigator.navigateToPage(
      <SaveTemplateDialog templateInfo={templateInfo} templateType={templateType} categoryType={categoryType} />,
    );
  }

  /**
   * Changed in place while the user types, so a key press needs no render.
   */
  private readonly texts: Texts = { name: "", effect: "", majorDisease: "" };
  /** without one the template stands at the top of the catalogue */
  private selectCategory: PrescriptionTemplatesFolderTreeItem | undefined;
  /**
   * Belongs to the page and not to one call, so that repeated attempts to save hand keepTemplate
   * the same object.
   */
  private readonly saving = new SureRequest();

  override getAppBarTitle(): string {
    return "保存为模板";
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="finish" text="完成" onClick={() => void this.saveTemplate()} />];
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  /**
   * Doesn't close the page itself: leave decides that, after a question if need be.
   */
  override onBackClick(): void {
    void this.leave();
  }

  /**
   * Blanks don't count as work, and neither does a chosen folder: with three empty texts the page
   * closes without a question.
   */
  override hasUnsavedWork(): boolean {
    return Object.values(this.texts).some((text) => text.trim());
  }

  private async leave(): Promise<void> {
    // The question is only asked if there is something to lose. Any answer but the positive one
    // keeps the page open with its texts.
    if (
      !this.hasUnsavedWork() ||
      (await showQueryDialog("提示", "模板还没有保存，确认离开？", "离开")) === DialogIndex.positive
    )
      closePageOf(this);
  }

  private async saveTemplate(): Promise<void> {
    // The names on the left have to stand in the same order as the texts on the right, since they
    // are matched by position.
    const [name, effect, majorDisease] = [this.texts.name, this.texts.effect, this.texts.majorDisease].map((text) =>
      text.trim(),
    );
    // Only the name is required. The other two texts are saved as empty strings if nothing was
    // typed.
    if (!name) {
      void Toast.show("请输入模板名称", { warning: true });
      return;
    }
    const { templateInfo: detail, templateType: type, categoryType: category } = this.props;
    // The template refers to the very object that was passed to show; no copy is made here.
    const template = Object.assign(new PrescriptionTemplate(), { name, effect, majorDisease, detail });
    try {
      // Without a chosen folder parentId is undefined.
      const saved = await keepTemplate(this.saving, template, { type, category, parentId: this.selectCategory?.id });
      // Nothing was saved, so the page stays open and reports no success.
      if (!saved) return;
      closePageOf(this);
      void Toast.show("模板已保存", { success: true });
    } catch (error) {
      // The page is still open here with its texts, so the user can try again.
      await showConfirmDialog("保存失败", errorSummary(error));
    }
  }

  private readonly _modifyCategory = async (): Promise<void> => {
    const folder = await CategorySelectPanel.show({
      category: this.props.categoryType,
      type: this.props.templateType,
      initFolder: this.selectCategory,
    });
    // Leaving the panel without a choice keeps the former folder.
    if (!folder) return;
    this.selectCategory = folder;
    // The folder is a plain field, so the row would go on showing the old name without this.
    this.requestRender();
  };

  override renderContent(): ReactNode {
    // Other types have no row for the effect, so theirs is saved empty.
    const isPrescription = this.props.templateType === OutpatientTemplateType.prescription;
    return (
      <KivScrollView style={{ flex: 1, marginTop: Sizes.dp8 }}>
        {this.renderText("name", { title: "名称", starTitle: true, contentHint: "必填" }, 50)}
        {isPrescription && this.renderText("effect", { title: "功用", contentHint: "如：辛温解表，宣肺散寒" }, 200)}
        {this.renderText("majorDisease", { title: "主治", contentHint: "适用的病症" }, 200)}
        <ListSettingItem
          title="目录"
          content={this.selectCategory?.name}
          contentHint="不放入目录"
          itemStyle={ListSettingItemStyle.expandIcon}
          onClick={() => void this._modifyCategory()}
        />
      </KivScrollView>
    );
  }

  /**
   * The hint is taken out of the row's props because it becomes the placeholder of the input; the
   * rest goes to the row unchanged.
   */
  private renderText(
    field: keyof Texts,
    { contentHint, ...row }: Pick<ListSettingItemProps, "title" | "starTitle" | "contentHint">,
    maxLength: number,
  ): ReactNode {
    return (
      <ListSettingItem
        {...row}
        bottomLine
        contentBuilder={() => (
          <KivTextInput
            multiline
            autoFocus={field === "name"}
            defaultValue={this.texts[field]}
            placeholder={contentHint}
            maxLength={maxLength}
            onChangeText={(text) => {
              // Without a render, as the input got its text only as a default value.
              this.texts[field] = text;
            }}
          />
        )}
      />
    );
  }
}
