import type { ReactNode } from "react";
import { ArchiveForm } from "../form/archive-form";
import type { InventoryInMedicineCreateViewBloc } from "./inventory-in-medicine-create-view-bloc";

interface Props {
  /** The owner has to dispose it, and must change the view's `key` when it passes another one. */
  bloc: InventoryInMedicineCreateViewBloc;
  /** more rows, which are redrawn with every state, for example for the first delivery */
  renderMore?: () => ReactNode;
}

/** The form in which a new goods is described. */
export const InventoryGoodsMedicineCreateView = ({ bloc, renderMore }: Props): ReactNode => (
  <ArchiveForm bloc={bloc} chooseType={() => bloc.requestUpdateMedicineGoodsTypeId()} renderMore={renderMore} />
);
