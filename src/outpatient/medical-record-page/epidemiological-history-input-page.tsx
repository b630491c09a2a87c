/*
 * Draws the epidemiological screening and turns taps into edits of one `EpidemiologicalAnswers`,
 * which holds the persons and the answers. Edits go through `change`, and the checkboxes and tags
 * then read their state from the answers again at the next render, so nothing has to be kept in
 * step here. Both groups of questions are drawn by the same methods; entries of older records
 * follow them and can only be deleted.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { KivCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { EpidemiologicalHistoryObj } from "@/data/medical-record/record-parts";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { BaseMedicalRecordPage } from "./base-medical-record-page";
import {
  type AnswerGroup,
  EpidemiologicalAnswers,
  screeningQuestions,
  suspiciousSymptoms,
} from "./epidemiological-answers";

export interface EpidemiologicalHistoryProps {
  content?: EpidemiologicalHistoryObj | undefined;
}

/** Answers with the record as JSON text, or with an empty text when nothing is answered. */
export class EpidemiologicalHistoryInputPage extends BaseMedicalRecordPage<EpidemiologicalHistoryProps> {
  override pageDisplayName = "流行病史";
  /**
   * Made once from the first props and edited apart from them, so `content` stays as it was until
   * the page is confirmed. Without `content` the patient is chosen and the companion isn't.
   */
  private readonly answers = new EpidemiologicalAnswers(this.props.content);

  protected override answer(): unknown {
    return this.answers.toText();
  }

  /**
   * Edits must pass through here: `answers` is a plain object, so a direct edit would neither be
   * drawn nor count as a change. The render is requested after the edit so that it shows the new
   * state.
   */
  private change(edit: () => void): void {
    this.hasChanged = true;
    edit();
    this.requestRender();
  }

  /**
   * Each checkbox hands over its own field alone, and `choosePersons` leaves the other as it is,
   * so both persons, one or neither can be chosen.
   */
  protected override renderMedicalRecordInput(): ReactNode {
    const { answers } = this;
    return (
      <>
        {this.renderTitleBar()}
        <View
          style={{ ...KIVStyles.rowAlignCenter, gap: Sizes.dp24, height: Sizes.dp44, paddingHorizontal: Sizes.dp16 }}
        >
          <KivText style={TextStyles.t16NT2}>对象</KivText>
          <KivCheckbox
            text="患者"
            check={answers.patientChecked}
            onChange={(patientChecked) => this.change(() => answers.choosePersons({ patientChecked }))}
          />
          <KivCheckbox
            text="陪同者"
            check={answers.attendantChecked}
            onChange={(attendantChecked) => this.change(() => answers.choosePersons({ attendantChecked }))}
          />
        </View>
      </>
    );
  }

  /**
   * Older entries may lack a label or share one, so the index serves as their key. Deleting goes
   * by the entry object itself, which takes out one of two equal entries and not both.
   */
  protected override renderMedicalRecordContent(): ReactNode {
    return (
      <>
        {this.renderGroup(suspiciousSymptoms)}
        {this.renderGroup(screeningQuestions)}
        {this.answers.others.map((item, index) => (
          <Row key={index} label={item.value ? `${item.label}（${item.value}）` : item.label}>
            <KivTag text="删除" onClick={() => this.change(() => this.answers.remove(item))} />
          </Row>
        ))}
      </>
    );
  }

  /**
   * A label is both the text shown and the key under which the record holds the answer. Rewording
   * one cuts it off from answers already stored.
   */
  private renderGroup(group: AnswerGroup): ReactNode {
    return (
      <>
        <View style={{ ...KIVStyles.rowAlignCenterSpaceBetween, paddingTop: Sizes.dp8 }}>
          <KivText style={[TextStyles.subTitleStyle2, { paddingLeft: Sizes.dp16 }]}>{group.title}</KivText>
          {this._renderCheckAll(group)}
        </View>
        {group.labels.map((label) => (
          <Row key={label} label={label}>
            {[group.yes, group.no].map((value) => this.renderAnswer(group, label, value))}
          </Row>
        ))}
      </>
    );
  }

  /**
   * The colour tells whether the whole group already has its `no`. The text can still be tapped
   * then, which sets the same answers again.
   */
  private _renderCheckAll(group: AnswerGroup): ReactNode {
    const color = this.answers.isNoToAll(group) ? Colors.T2 : Colors.mainColor;
    return (
      <KivView
        style={{ paddingHorizontal: Sizes.dp16, paddingVertical: Sizes.dp12 }}
        onClick={() => this.change(() => this.answers.answerNoToAll(group))}
      >
        <KivText style={TextStyles.t14NM.copyWith({ color })}>{group.noToAll}</KivText>
      </KivView>
    );
  }

  /**
   * Tapping the answer already given takes it back, since `answer` without a value removes the
   * entry. With 有 set for 发热, 有 leaves it unanswered and 无 replaces it.
   */
  private renderAnswer(group: AnswerGroup, label: string, value: string): ReactNode {
    const checked = this.answers.answerTo(group, label) === value;
    return (
      <KivTag
        key={value}
        text={value}
        checked={checked}
        continuousClick
        style={{ width: Sizes.dp44 }}
        onClick={() => this.change(() => this.answers.answer(group, label, checked ? undefined : value))}
      />
    );
  }
}

/**
 * The label takes the width that the tags leave, and the height is only a minimum, so long
 * questions can wrap.
 */
const Row = ({ label, children }: { label: string | undefined; children: ReactNode }): ReactNode => (
  <View
    style={{
      ...KIVStyles.rowAlignCenter,
      ...KIVStyles.bottomLine,
      gap: Sizes.dp8,
      minHeight: Sizes.dp44,
      marginLeft: Sizes.dp16,
      paddingRight: Sizes.dp16,
      paddingVertical: Sizes.dp6,
    }}
  >
    <KivText style={[TextStyles.t16NT1, KIVStyles.flex1]}>{label}</KivText>
    {children}
  </View>
);
