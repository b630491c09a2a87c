/*
 * Shows one questionnaire of a visit, for reading or for filling in, depending on isEdit in the
 * bloc's state. The page holds no answers itself: a changed question goes to the bloc through
 * `change`, and rendering reads the bloc's currentState. groupsOf turns the flat question list
 * into titled cards. Saving, deleting and leaving are requests to the bloc too, which closes the
 * page.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BaseBlocNetworkPage } from "@/base-ui/pages/base-page";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { ToolBar, ToolBarButtonStyle1 } from "@/base-ui/tool-bar/tool-bar";
import { KIVEmptyView } from "@/base-ui/views/empty-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { BlocHelper } from "@/bloc/bloc-helper";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { OutpatientInvoiceDetail } from "../data/consultation-sheet";
import { QuestionSheetFieldsType } from "../data/question-sheet/question-sheet-codes";
import type { AddQuestionnaireSheetField } from "../data/question-sheet/question-sheet-records";
import { OutpatientQuestionListItem } from "./outpatient-question-list-item";
import {
  OutpatientQuestionSheetDetailPageBloc,
  type QuestionSheetOptions,
} from "./outpatient-question-sheet-detail-page-bloc";

const Action = ({ text, color, onClick }: { text: string; color: string; onClick: () => void }): ReactNode => (
  <KivView style={{ paddingHorizontal: Sizes.dp10, paddingVertical: Sizes.dp12 }} onClick={onClick}>
    <KivText style={TextStyles.t16NM.copyWith({ color })}>{text}</KivText>
  </KivView>
);

/** A questionnaire that belongs to a visit. */
export class OutpatientQuestionSheetDetailPage extends BaseBlocNetworkPage<
  OutpatientQuestionSheetDetailPageBloc,
  QuestionSheetOptions
> {
  /** Answers the visit's sheet with its question sheets as they are now; nothing when nothing was stored. */
  static show(options: QuestionSheetOptions): Promise<OutpatientInvoiceDetail | undefined> {
    return KIVNavigator.navigateToPage(<OutpatientQuestionSheetDetailPage {...options} />);
  }

  constructor(props: QuestionSheetOptions) {
    super(props);
    this.bloc = new OutpatientQuestionSheetDetailPageBloc(props);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // A list without entries counts as empty. A form with nothing but a title still has one entry
    // and so counts as content.
    BlocHelper.connectLoadingStatus(this.bloc, this, ({ questionList }) => questionList.length === 0);
  }

  override pageName(): string {
    return "问诊单";
  }
  override getAppBarTitle(): string {
    const { isEdit, form } = this.bloc.currentState;
    // The fixed title stands for a stored sheet being edited. A new sheet and one being read carry
    // the form's name, which is blank until the form has loaded.
    return isEdit && !this.bloc.isCrate ? "修改问诊单" : (form?.name ?? "");
  }
  override getTouchEmptyBlurTextInput(): boolean {
    return true;
  }
  override reloadData(): void {
    this.bloc.requestLoad();
  }
  override onBackClick(): void {
    // The page doesn't close itself here, because the bloc first asks the user once something was
    // answered.
    this.bloc.requestBackPage();
  }

  override getRightAppBarIcons(): ReactNode[] {
    const { isEdit, form } = this.bloc.currentState;
    // A new sheet has nothing stored to delete and is being filled in already. Without a form
    // there is nothing to act on yet.
    if (this.bloc.isCrate || isEdit || !form || this.props.viewOnly) return [];
    return [
      <Action key="delete" text="删除" color={Colors.R2} onClick={() => this.bloc.requestDeleteQuestionSheet()} />,
      <Action key="edit" text="修改" color={Colors.mainColor} onClick={() => this.bloc.requestChangeSheetEdit()} />,
    ];
  }

  override emptyContent(): ReactNode {
    return <KIVEmptyView tips="请添加问诊单内容" />;
  }

  override renderContent(): ReactNode {
    const { isEdit, questionList, questions } = this.bloc.currentState;
    // Cards are keyed by position since titles may be missing or repeat, questions by id since
    // their keys may repeat. With 9 questions asked and 2 answered, the button reads 已填写 2/9.
    return (
      <>
        <KivScrollView style={{ flex: 1 }} contentContainerStyle={{ paddingBottom: Sizes.dp8 }}>
          {this.renderAbnormal()}
          {groupsOf(questionList).map(({ title, questions: group }, index) => (
            <SheetCard key={index} title={title}>
              {group.map((question) => (
                <OutpatientQuestionListItem
                  key={question.id}
                  inInfo={question}
                  isEdit={isEdit}
                  patient={this.props.outpatientSheetDetail.patient}
                  onChanged={this.change}
                />
              ))}
            </SheetCard>
          ))}
        </KivScrollView>
        {isEdit && (
          <ToolBar>
            <ToolBarButtonStyle1
              text={`已填写 ${questions.answered}/${questions.asked}`}
              onClick={() => this.bloc.requestSaveConfirm()}
            />
          </ToolBar>
        )}
      </>
    );
  }

  /**
   * An arrow function in a field keeps `this` when the list items call it, and stays the same
   * function across renders.
   */
  private readonly change = (question: AddQuestionnaireSheetField): void => this.bloc.requestModifyQuestion(question);

  private renderAbnormal(): ReactNode {
    const { isEdit, abnormalList } = this.bloc.currentState;
    if (isEdit || abnormalList.length === 0) return null;
    return (
      <SheetCard title="异常指标">
        <View style={{ gap: Sizes.dp4, paddingVertical: Sizes.dp12 }}>
          {abnormalList.map(({ key, label, unusualValues = [] }) => (
            <KivText key={key} style={TextStyles.t16NR2}>{`[${label}] ${unusualValues.join("；")}`}</KivText>
          ))}
        </View>
      </SheetCard>
    );
  }
}

interface Group {
  title: string | undefined;
  questions: AddQuestionnaireSheetField[];
}

/** Groups the questions. Each title begins a new card. */
function groupsOf(fields: readonly AddQuestionnaireSheetField[]): Group[] {
  // For question a, divider X, questions b and c, then divider Y, the result is an untitled group
  // with a, X with b and c, and Y with no questions.
  const groups: Group[] = [];
  for (const field of fields) {
    if (field.type === QuestionSheetFieldsType.Divider) groups.push({ title: field.label, questions: [] });
    else {
      // Questions ahead of the first divider need an untitled group, which also guarantees that
      // at(-1) below finds one.
      if (groups.length === 0) groups.push({ title: undefined, questions: [] });
      groups.at(-1)!.questions.push(field);
    }
  }
  return groups;
}
