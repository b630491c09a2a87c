/*
 * Turns a sheet into portions, lets the panel change the choice, and resolves to the forms that go
 * out with the parcel. `firstState` sets quantity and upper limit of each line for the inherited
 * BLoC; `confirm` checks the choice, converts it and closes the page with the result.
 */
import { closePageOf } from "@/base-ui/navigator/close-page-of";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { Toast } from "@/base-ui/toast/toast";
import type { DispensingForm } from "../data/dispensing-form";
import type { DispensingSheet } from "../data/dispensing-sheet";
import { faultOf as stockFaultOf } from "../sheet/bloc/dispensing-choice";
import { faultOf, formsOf, portionsOf } from "./portions";
import { PortionsBloc, State } from "./portions-bloc";
import { PortionsPanel } from "./portions-panel";

interface Options {
  /** must be a copy, because it is changed */
  dispenseDetail: DispensingSheet;
}

/** The initial choice is that of the sheet. */
function firstState({ dispenseDetail }: Options): State {
  const portions = portionsOf(dispenseDetail, (item, { isChinesePrescription }) => {
    // Each default can use the one before it: without `remainingDoseCount` the line's own doses
    // count as left, and without either it is 1 dose.
    const { canDispense, doseCount = 1, remainingDoseCount = doseCount, unitCount = 0, checked: isChosen } = item;
    // A `most` of 0 makes `portionsOf` drop the line.
    if (!canDispense) return { most: 0, count: 0, isChosen };
    if (isChinesePrescription) return { most: remainingDoseCount, count: doseCount, isChosen };
    return { most: item.remainingUnitCount ?? unitCount, count: unitCount, isChosen };
  });
  return new State(dispenseDetail, portions);
}

/** Chooses what is sent with the parcel. */
export class SelectDrugDeliveryItemsDialogBloc extends PortionsBloc {
  constructor(options: Options) {
    super(firstState(options));
  }

  protected override async confirm(): Promise<void> {
    const { invoiceDetail, chosen } = this.currentState;
    const fault = faultOf(chosen, "发药");
    // `formsOf` writes the quantities into the sheet, so it runs only after the first check has
    // passed. The stock check comes last because it needs the converted forms.
    const forms = fault ? [] : formsOf(invoiceDetail, chosen, "unitCount");
    const obstacle = fault ?? stockFaultOf(forms);
    if (obstacle) void Toast.show(obstacle, { warning: true });
    else closePageOf(this, forms);
  }
}

export class SelectDrugDeliveryItemsDialog {
  static show(options: Options): Promise<DispensingForm[] | undefined> {
    const createBloc = () => new SelectDrugDeliveryItemsDialogBloc(options);
    return showBottomPanel(<PortionsPanel title="选择发药项目" confirmText="发药" createBloc={createBloc} />);
  }
}
