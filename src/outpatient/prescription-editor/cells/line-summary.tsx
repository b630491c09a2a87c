import { View } from "@host";
import { memo, type ReactNode } from "react";
import { KivText } from "@/base-ui/views/kiv-text";
import { StockNotEnoughTextView } from "@/base-ui/widgets/medicine/stock-not-enough-text-view";
import { StockInfo } from "@/data/goods/goods-stock";
import type { PrescriptionFormItem, PrescriptionWesternForm } from "@/outpatient/data/prescription/prescription-forms";
import { TextStyles } from "@/theme/text-styles";
import { SelfProvidedText } from "../../data/outpatient-constants";
import { bracket, LineRow, medicineMarks } from "../../invoice/page/prescription-lines";
import { PharmacyTagView } from "../page/pharmacy-tag-view";

interface SummaryProps {
  /** always the same object, so everything that can change is passed separately */
  line: PrescriptionFormItem;
  form: PrescriptionWesternForm;
  note: string;
  amount: string;
  /** shown instead of the amount while lines are put into groups */
  group: string | undefined;
  missing: string;
  skinTest: number | undefined;
  isRepeated: boolean;
  isSelfProvided: boolean;
  pharmacyNo: number | undefined;
  defaultPharmacyNo: number | undefined;
  /** why the stock isn't sufficient */
  shortage: string | undefined;
  isFirst: boolean;
  /** whether it is taken together with its neighbours */
  isGrouped: boolean;
  onClick: () => void;
}

/** A medicine, shown as text while it isn't being edited. */
export const LineSummary = memo(function LineSummary({ line, form, note, ...props }: SummaryProps): ReactNode {
  const { amount, group, missing, isSelfProvided, pharmacyNo, defaultPharmacyNo, shortage, isFirst, isGrouped } = props;
  return (
    <View scrollName={line.keyId} style={isGrouped ? bracket() : {}}>
      <LineRow
        line={line}
        note={note}
        amount={group ? <KivText style={TextStyles.t16NM}>{group}</KivText> : amount}
        error={missing ? `${missing}未填` : undefined}
        marks={
          <>
            {medicineMarks(line, form, { check: true })}
            <PharmacyTagView
              pharmacyNo={pharmacyNo}
              defaultPharmacyNo={defaultPharmacyNo}
              text={isSelfProvided ? SelfProvidedText : undefined}
            />
          </>
        }
        end={shortage !== undefined && <StockNotEnoughTextView goodsStock={new StockInfo(false, shortage)} />}
        isFirst={isFirst}
        onClick={props.onClick}
      />
    </View>
  );
});
