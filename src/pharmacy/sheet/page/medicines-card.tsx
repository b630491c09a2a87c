import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KivText } from "@/base-ui/views/kiv-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { DispensingForm } from "../../data/dispensing-form";
import type { DispensingFormItem } from "../../data/dispensing-form-item";
import { formTypeDisplayName } from "../../data/form-names";
import { lineFacts } from "./line-facts";
import { MedicineRow } from "./medicine-row";
import { CardSummary } from "./select-all";
import { useSheetBloc } from "./sheet-context";

const titleOf = ({ sourceFormType }: DispensingForm): string => formTypeDisplayName(sourceFormType) || "商品";

/** Everything but herbs. One check stands for all of it. */
export function DispensingDrugWesternFormView({ forms }: { forms: readonly DispensingForm[] }): ReactNode {
  if (forms.length === 0) return null;
  const goods = new Set(forms.flatMap((form) => form.dispensingFormItems?.map(({ productId }) => productId) ?? []));
  const titles = [...new Set(forms.map(titleOf))];
  const isOne = titles.length === 1;
  return (
    <SheetCard title={isOne ? titles[0] : "药品"} caption={`${goods.size}种`} tools={<CardSummary forms={forms} />}>
      {titles.map((title, index) => (
        <View key={title} style={index > 0 ? KIVStyles.topLine : {}}>
          {!isOne && <KivText style={[TextStyles.subTitleStyle2, { paddingTop: Sizes.dp11 }]}>{title}</KivText>}
          {forms
            .filter((form) => titleOf(form) === title)
            .flatMap((form) => form.dispensingFormItems ?? [])
            .map((item, row) => (
              <Row key={item.id} item={item} isFirst={row === 0} />
            ))}
        </View>
      ))}
    </SheetCard>
  );
}

function Row({ item, isFirst }: { item: DispensingFormItem; isFirst: boolean }): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  return (
    <MedicineRow
      bloc={bloc}
      item={item}
      isFirst={isFirst}
      {...lineFacts(state, item, !state.invoiceDetail?.isUnDispensed)}
    />
  );
}
