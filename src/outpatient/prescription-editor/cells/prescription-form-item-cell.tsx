import { BaseComponent } from "@/base-ui/base-component";
import { focusedInput } from "@/base-ui/text-input/focused-input";
import type { PrescriptionFormItem } from "@/outpatient/data/prescription/prescription-forms";
import { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";

export interface PrescriptionFormItemCellProps {
  formItem: PrescriptionFormItem;
}

/**
 * One line of the edited prescription. Cells are drawn again with every state, so each passes plain values to a
 * memoised view, whose `scrollName` is the line's `keyId`.
 */
export abstract class PrescriptionFormItemCell<
  P extends PrescriptionFormItemCellProps = PrescriptionFormItemCellProps,
> extends BaseComponent<P> {
  static override contextType = BaseMedicineAddPageBloc.Context;

  protected get bloc(): BaseMedicineAddPageBloc {
    return BaseMedicineAddPageBloc.fromContext(this.context);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    this.takeFocus();
  }

  override componentDidUpdate(): void {
    this.takeFocus();
  }

  private takeFocus(): void {
    const { currentFocusItem, pendingActiveFocusItem: pending } = this.bloc.currentState;
    if (currentFocusItem !== this.props.formItem || !pending || pending.finish) return;
    pending.resolve();
    this.validInput();
  }

  readonly deleteItem = (): void => {
    focusedInput.current?.blur();
    this.bloc.requestDeleteMedicine(this.props.formItem);
  };

  /** Begins the guided entry at the first field that is still empty. */
  protected abstract validInput(): void;
}
