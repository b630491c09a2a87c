/*
 * Lets the user write a new quick reply or change a stored one, and hands the result to whoever
 * opened the dialog. Both exported classes wrap an `ImAgent` call in a `save` function and pass it
 * to one shared form. The form trims the text, runs `save` and closes its page with the answer,
 * which becomes the result of `show`. A failed save only shows a toast, so the text is still there
 * for another try.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { errorSummary } from "@/base-business/error-text";
import { BaseComponent } from "@/base-ui/base-component";
import { DialogBuilder, showDialog } from "@/base-ui/dialog/dialog-builder";
import { DialogButtonBuilder } from "@/base-ui/dialog/dialog-buttons";
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { KivTextInput } from "@/base-ui/text-input/kiv-text-input";
import { OneRequest } from "@/base-ui/toast/one-request";
import { Toast } from "@/base-ui/toast/toast";
import type { CommonReplyCategoryType, CommonReplyMsgType } from "@/outpatient/data/online/im-codes";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import type { CommonReplyCategory, CommonReplyMsg } from "../data/common-reply";
import { ImAgent } from "../data/im-agent";
import { CategoryBar } from "./category-bar";

/**
 * The input enforces this while the user types, before the text is trimmed, so spaces at the ends
 * count too.
 */
const longestReply = 500;

interface ReplyDialogProps {
  title: string;
  content?: string | undefined;
  /** to choose from */
  categories?: readonly CommonReplyCategory[];
  /** The dialog returns what this function answers with. */
  save: (content: string, category: number) => Promise<unknown>;
}

/** The dialog for writing a reply. It stays open with the text until the service has stored it. */
class ReplyDialog extends BaseComponent<ReplyDialogProps, { currentSelect: number }> {
  /**
   * An index into `categories`, not a category type. Without categories no bar is drawn, so it
   * stays 0, and the `save` function for changing a reply ignores it.
   */
  override state = { currentSelect: 0 };
  /**
   * Kept outside `state` because typing needs no new render: the input holds its own text. It has
   * to start with the same text as the input's `defaultValue`, or saving an untouched reply would
   * be refused as empty.
   */
  private content = this.props.content ?? "";
  private readonly request = new OneRequest();

  /**
   * `T` isn't checked against `save`, which is typed as returning `unknown`, so callers must name
   * the type that their function really resolves to.
   */
  static show<T>(props: ReplyDialogProps): Promise<T | undefined> {
    return showDialog<T>(<ReplyDialog {...props} />);
  }

  private readonly save = async (): Promise<void> => {
    // Text of spaces or line breaks alone becomes empty here and gets the warning without any
    // request.
    const content = this.content.trim();
    if (!content) {
      void Toast.show("请填写回复内容", { warning: true });
      return;
    }
    try {
      const answer = await this.request.run("正在保存", () => this.props.save(content, this.state.currentSelect));
      // An `undefined` answer leaves the dialog open. A `save` function therefore has to resolve
      // to some value, even if its caller needs none.
      if (answer !== undefined) await closePageOf(this, answer);
    } catch (error) {
      void Toast.show(errorSummary(error), { warning: true });
    }
  };

  override render(): ReactNode {
    const { title, categories } = this.props;
    return Object.assign(new DialogBuilder(), {
      title,
      contentPadding: { padding: Sizes.dp16, paddingTop: Sizes.dp24 },
      content: (
        <View style={{ gap: Sizes.dp12 }}>
          {categories && (
            <CategoryBar
              categories={categories}
              currentSelect={this.state.currentSelect}
              onChange={(currentSelect) => this.setState({ currentSelect })}
            />
          )}
          <View
            style={{
              height: Sizes.dp96,
              padding: Sizes.dp10,
              borderRadius: Sizes.dp4,
              backgroundColor: Colors.whiteSmoke,
            }}
          >
            <KivTextInput
              autoFocus
              multiline
              maxLength={longestReply}
              placeholder="请输入回复内容"
              defaultValue={this.props.content}
              style={{ flex: 1 }}
              onChangeText={(text) => {
                this.content = text;
              }}
            />
          </View>
        </View>
      ),
      button: new DialogButtonBuilder()
        .appendButton({ text: "取消", onClick: () => KIVNavigator.pop() })
        .appendButton({ text: "保存", onClick: this.save }),
    }).buildBox({ titleToContentSpace: Sizes.dp16 });
  }
}

export interface AddedReply {
  /** the reply's category */
  type: CommonReplyCategoryType;
  /** all replies of the category */
  newMessages: CommonReplyMsg[];
}

export class QuickReplayAddDialog {
  static show(
    msgType: CommonReplyMsgType,
    categories: readonly CommonReplyCategory[],
  ): Promise<AddedReply | undefined> {
    // Text that equals a stored reply of the category adds nothing: with "您好" stored, saving "您好"
    // again leaves one entry, while "发烧吗？" is appended at the end without an id.
    const save = async (content: string, index: number): Promise<AddedReply> => {
      const type = categories[index]!.type!;
      // a try whose answer was lost may have added it
      const withReply = (stored: CommonReplyMsg[]) =>
        stored.some((reply) => reply.content === content) ? stored : [...stored, { content }];
      return { type, newMessages: await ImAgent.editCommonReplies(msgType, type, withReply) };
    };
    return ReplyDialog.show({ title: "新增快捷回复", categories, save });
  }
}

export class QuickReplayModifyDialog {
  static show(type: CommonReplyCategoryType, reply: CommonReplyMsg): Promise<{ content: string } | undefined> {
    // Hands back the trimmed text and leaves `reply` as it was, so the caller updates its own
    // record, and only after the service call has succeeded.
    const save = async (content: string) => {
      await ImAgent.updateCommonReply(reply.id!, type, content);
      return { content };
    };
    return ReplyDialog.show({ title: "修改快捷回复", content: reply.content, save });
  }
}
