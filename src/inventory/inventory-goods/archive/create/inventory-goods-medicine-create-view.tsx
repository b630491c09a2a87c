import type { ReactNode } from "react";
import { ArchiveForm } from "../form/archive-form";
import type { InventoryInMedicineCreateViewBloc } from "./inventory-in-medicine-create-view-bloc";

interface Props {
  /** Its owner disposes it, and gives the view a new `key` with another one. */
  bloc: InventoryInMedicineCreateViewBloc;
  /** further groups of rows, drawn anew with each state: those of the first delivery */
  renderMore?: () => ReactNode;
}

/** The form in which a new goods is described. */
export const InventoryGoodsMedicineCreateView = ({ bloc, renderMore }: Props): ReactNode => (
  <ArchiveForm bloc={bloc} chooseType={() => bloc.requestUpdateMedicineGoodsTypeId()} renderMore={renderMore} />
);
