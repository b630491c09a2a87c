import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { DrugRefundBloc, type DrugRefundOptions } from "./drug-refund-bloc";
import { PortionsPanel } from "./portions-panel";

/** Lets the pharmacist take medicines back. Answers whether that worked; undefined if the panel is closed before. */
export function createDrugRefundNewDialog(options: DrugRefundOptions): Promise<boolean | undefined> {
  const createBloc = () => new DrugRefundBloc(options);
  return showBottomPanel<boolean>(<PortionsPanel title="选择退药项目" confirmText="退药" createBloc={createBloc} />, {
    topMaskHeight: pxToDp(110),
  });
}
