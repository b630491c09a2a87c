/*
 * Fills the right end of a card's title with a check box for all lines and a total price, each
 * shown under its own conditions. The check box doesn't hold its own value: choiceOf derives it
 * from the forms, and a tap goes to the bloc.
 */
import type { ReactNode } from "react";
import { IndeterminateCheckboxStatus, KivIndeterminateCheckbox } from "@/base-ui/buttons/kiv-checkbox";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { pxToDp } from "@/base-ui/utils/ui-utils";
import { KivText } from "@/base-ui/views/kiv-text";
import { add } from "@/data/goods/quantities";
import { TextStyles } from "@/theme/text-styles";
import type { DispensingForm } from "../../data/dispensing-form";
import { choiceOf, isDispensable } from "../bloc/dispensing-choice";
import { useSheetBloc } from "./sheet-context";

/** The right end of a card's title: a check box for all lines, and the price. */
export function CardSummary({ forms }: { forms: readonly DispensingForm[] }): ReactNode {
  const bloc = useSheetBloc();
  const { canChoose, showTotalPrice } = bloc.currentState;
  // These lines just decide whether the box is shown: with a single one, its own check box is
  // enough.
  const open = forms.flatMap((form) => form.dispensingFormItems?.filter(isDispensable) ?? []);
  const checkStatus = choiceOf(forms);
  // If some lines are chosen, a tap chooses the rest as well; if all are chosen, it clears them.
  // The request covers the forms of this card alone.
  const isAll = checkStatus === IndeterminateCheckboxStatus.all;
  // no price if everything was refunded
  const isPriced = forms.some((form) => form.dispensingFormItems?.some(({ isCanceled }) => !isCanceled));
  // The price is added up from the totals of the forms, not line by line.
  return (
    <>
      {canChoose && open.length > 1 && (
        <KivIndeterminateCheckbox
          text="全选"
          textStyle={TextStyles.t14NT2}
          size={pxToDp(18)}
          check={checkStatus !== IndeterminateCheckboxStatus.none}
          checkStatus={checkStatus}
          onChange={() => bloc.requestModifySelectAllStatus(forms, !isAll)}
        />
      )}
      {showTotalPrice && isPriced && (
        <KivText style={TextStyles.t16NT1}>
          {KIVUtils.formatAmount(add(...forms.map((form) => Number(form.formTotalPrice))))}
        </KivText>
      )}
    </>
  );
}
