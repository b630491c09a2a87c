import { View } from "@host";
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import type { PrescriptionFormItem } from "../../data/prescription-forms";
import { BaseMedicineAddPageBloc } from "../bloc/base-medicine-add-page-bloc";

export interface PrescriptionFormItemCellProps {
  formItem: PrescriptionFormItem;
}

/** One line of the prescription that is edited. The page draws its cells anew with every state. */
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

  /** Begins the guided entry at the first field that is still empty. */
  protected abstract validInput(): void;

  protected abstract renderContent(): ReactNode;

  override render(): ReactNode {
    return <View scrollName={this.props.formItem.keyId}>{this.renderContent()}</View>;
  }
}
