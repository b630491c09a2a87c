/*
 * Draws the bottom sheet in which prescriptions are ticked for a step and the people who did it
 * are picked. Every prescription starts out chosen; the handlers then change the ticks and
 * operators in the component's state, and the collection time on the form itself. Forms are
 * compared by object identity, so the objects handed in must stay the same while the sheet is
 * open. The bottom button closes the sheet with a StepChoice made from the state.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { Toast } from "@/base-ui/toast/toast";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { Employee } from "@/data/employee";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { userCenter } from "@/user-center/user-center";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { DispensingForm } from "../data/dispensing-form";
import type { StepChoice } from "../sheet/bloc/sheet-pages";
import { SelectFormsItemView } from "./select-forms-item-view";

export interface PharmacyDialogContentProps {
  /** the name of the step, such as 审方 */
  step: string;
  /** the prescriptions that wait for it */
  forms: readonly DispensingForm[];
  titleOf(form: DispensingForm): string;
  /**
   * If true, a tick can't be removed, so the sheet answers with all of its forms or is closed
   * without an answer.
   */
  isWholeSheetOperateEnabled: boolean;
  employeeList: readonly Employee[];
  /** Whether to ask when patients can collect their medicine. */
  hasPickUpTime?: boolean | undefined;
  summaryOf?: ((form: DispensingForm) => string) | undefined;
  /**
   * Answering undefined means that the choice was cancelled, and the operators stay as they were.
   */
  chooseOperators(role: string, chosen: readonly Employee[]): Promise<readonly Employee[] | undefined>;
}

interface State {
  /**
   * Holds the same objects as the forms in the props, because the rows look themselves up here
   * with includes.
   */
  chosen: readonly DispensingForm[];
  /** the employees who have done it; if empty, the current one */
  operators: readonly Employee[];
}

/** Asks which prescriptions pass a step, and who has done it. */
export class PharmacyDialogContentView extends BaseComponent<PharmacyDialogContentProps, State> {
  /**
   * The current user is looked up in the employee list by id. If he isn't in it, operators starts
   * empty and the row shows his name from userCenter instead.
   */
  override state: State = {
    chosen: this.props.forms,
    operators: this.props.employeeList.filter(({ employeeId }) => employeeId === userCenter.employee?.id),
  };

  private readonly handleChangeStatus = (form: DispensingForm, status: boolean): void => {
    if (this.props.isWholeSheetOperateEnabled) return;
    // The form is taken out first in either case, so ticking can't put it in twice. A form that is
    // ticked again moves to the end, so the answer follows the order of ticking and not that of
    // the rows.
    const others = this.state.chosen.filter((other) => other !== form);
    this.setState({ chosen: status ? [...others, form] : others });
  };

  /** Sets when a prescription can be collected. This also selects it, because it must be ready then. */
  private readonly handleModifyWithdrawalTime = (form: DispensingForm, time: Date): void => {
    // The time is stored on the form object, which is also the one that submit returns. The row
    // gets it at the next render, which the setState below asks for.
    form.takeMedicationTime = time.format("yyyy-MM-dd HH:mm");
    this.setState(({ chosen }) => ({ chosen: chosen.includes(form) ? chosen : [...chosen, form] }));
  };

  private readonly handleChangePharmaceuticalServicePersonnel = async (): Promise<void> => {
    const operators = await this.props.chooseOperators(`${this.props.step}人`, this.state.operators);
    if (operators) this.setState({ operators });
  };

  private readonly submit = (): void => {
    const { chosen: forms, operators } = this.state;
    if (forms.length === 0) {
      void Toast.show("请选择处方", { warning: true });
      return;
    }
    // Employees without an id are dropped, so this list can be shorter than the names shown, and
    // it is empty if there are no operators.
    const operatorIds = operators.flatMap(({ employeeId }) => employeeId ?? []);
    KIVNavigator.pop({ forms: [...forms], operatorIds } satisfies StepChoice);
  };

  override render(): ReactNode {
    const { step, forms, titleOf, isWholeSheetOperateEnabled, hasPickUpTime, summaryOf } = this.props;
    const { chosen, operators } = this.state;
    const names = operators.map(({ employeeName }) => employeeName).join("、");
    return (
      <View
        style={{
          flexShrink: 1,
          overflow: "hidden",
          backgroundColor: Colors.white,
          ...KIVStyles.dialogBaseTopRadius,
        }}
      >
        {BottomSheetHelper.createTitleBar(step)}
        <KivScrollView style={{ flexShrink: 1 }} contentContainerStyle={{ paddingHorizontal: Sizes.dp16 }}>
          {forms.map((form) => (
            <SelectFormsItemView
              key={form.id}
              form={form}
              title={titleOf(form)}
              takeMedicationTime={form.takeMedicationTime}
              isChosen={chosen.includes(form)}
              isLocked={isWholeSheetOperateEnabled}
              summary={summaryOf?.(form)}
              onChange={this.handleChangeStatus}
              onChangeTime={hasPickUpTime ? this.handleModifyWithdrawalTime : undefined}
            />
          ))}
          <MedicalRecordItem
            title={`${step}人`}
            content={names || userCenter.employee?.name}
            onClick={() => void this.handleChangePharmaceuticalServicePersonnel()}
          />
        </KivScrollView>
        {BottomSheetHelper.createBottomBar({ text: `完成${step}`, onClick: this.submit })}
        <SafeAreaBottomView />
      </View>
    );
  }
}
