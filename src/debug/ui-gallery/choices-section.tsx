/*
 * Draws the controls for choosing: radio boxes, ticks, checkboxes, switches, a stepper and tags.
 * Some samples have fixed props and so show one state each, such as checked and disabled together.
 * Others sit in a Kept, which hands its child function the present value and a function to store
 * the next one, so they react to a press. The section itself holds no state.
 */
import type { ReactNode } from "react";
import {
  IndeterminateCheckboxStatus,
  KivCheckbox,
  KivIndeterminateCheckbox,
  KivIndeterminateNewCheckbox,
} from "@/base-ui/buttons/kiv-checkbox";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { KivStepper } from "@/base-ui/mobile-ui/kiv-stepper";
import { KivTag } from "@/base-ui/panel/kiv-tag";
import { RadioBox, RadioButtonGroup, TickSelectedBox } from "@/base-ui/settings/radio-box";
import { ElectronicSignatureCheckView } from "@/pharmacy/dialogs/electronic-signature-check-view";
import { Sizes } from "@/theme/sizes";
import { Kept, Sample } from "./sample";

/**
 * Rounded once here, so that the radio boxes share one whole number as their size even if the
 * scaled size has a fraction.
 */
const roundSize = Math.round(Sizes.dp20);

/**
 * The two live switches are keyed by their starting value, not by the present one, so a switch
 * keeps its key and its state when it is flipped. The stepper reports a step, not a new value, so
 * the step is added to the kept number: from 1, a step of 1 keeps 2 and a step of -1 keeps 0. The
 * tags share one kept value and each compares its own option with it, so at most one is checked,
 * "饭后" at first.
 */
export const ChoicesSection = (): ReactNode => (
  <>
    <Sample label="单选">
      <RadioBox size={roundSize} />
      <RadioBox size={roundSize} check />
      <RadioBox size={roundSize} enable={false} />
      <RadioBox size={roundSize} check enable={false} />
    </Sample>
    <Sample label="单选组">
      <Kept value="否">
        {(picked, keep) => <RadioButtonGroup labels={["是", "否"]} picked={picked} onChanged={keep} />}
      </Kept>
    </Sample>
    <Sample label="多选">
      <TickSelectedBox size={Sizes.dp18} />
      <TickSelectedBox size={Sizes.dp18} check />
      <TickSelectedBox size={Sizes.dp18} enable={false} />
      <TickSelectedBox size={Sizes.dp18} check enable={false} />
    </Sample>
    <Sample label="全选">
      <KivIndeterminateCheckbox size={Sizes.dp18} />
      <KivIndeterminateCheckbox size={Sizes.dp18} check checkStatus={IndeterminateCheckboxStatus.some} />
      <KivIndeterminateCheckbox size={Sizes.dp18} check checkStatus={IndeterminateCheckboxStatus.all} />
      <KivIndeterminateNewCheckbox size={Sizes.dp18} check checkStatus={IndeterminateCheckboxStatus.some} />
      <KivIndeterminateNewCheckbox size={Sizes.dp18} check checkStatus={IndeterminateCheckboxStatus.all} />
    </Sample>
    <Sample label="带文字">
      <KivCheckbox text="中药饮片" check />
      <KivCheckbox text="中药颗粒" />
    </Sample>
    <Sample label="签名">
      <ElectronicSignatureCheckView isEnableSignature />
    </Sample>
    <Sample label="开关">
      {[false, true].map((initial) => (
        <Kept key={String(initial)} value={initial}>
          {(checked, keep) => <KivSwitch checked={checked} onChange={keep} />}
        </Kept>
      ))}
      <KivSwitch disable />
      <KivSwitch disable checked />
    </Sample>
    <Sample label="步进">
      <Kept value={1}>{(value, keep) => <KivStepper value={value} onChange={(step) => keep(value + step)} />}</Kept>
    </Sample>
    <Sample label="选项">
      <Kept value="饭后">
        {(chosen, keep) =>
          ["空腹", "饭后", "睡前"].map((option) => (
            <KivTag key={option} text={option} value={option} checked={option === chosen} onClick={keep} />
          ))
        }
      </Kept>
    </Sample>
  </>
);
