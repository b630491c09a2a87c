/*
 * Builds the card for medicines other than herbs: forms are grouped under their titles, and each
 * form turns its items into rows. The card counts distinct products and hands the same forms to
 * CardSummary for the check box and the price. Form takes the current state from the bloc, has
 * lineFacts derive plain values from it, and passes these to MedicineRow.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { KivText } from "@/base-ui/views/kiv-text";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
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

/**
 * An empty display name also falls back to 商品, so a title is never blank.
 */
const titleOf = ({ sourceFormType }: DispensingForm): string => formTypeDisplayName(sourceFormType) || "商品";

/** The medicines other than herbs, with one check box for all. */
export function DispensingDrugWesternFormView({ forms }: { forms: readonly DispensingForm[] }): ReactNode {
  if (forms.length === 0) return null;
  // The set counts a product once even if several lines or forms contain it: products 1 and 2 in
  // one form and 2 and 3 in another give 3种.
  const goods = new Set(forms.flatMap((form) => form.dispensingFormItems?.map(({ productId }) => productId) ?? []));
  // Grouping goes by the text of the title, so different form types with the same name share one
  // section. This also keeps the titles unique, as their use as keys requires.
  const titles = [...new Set(forms.map(titleOf))];
  const isOne = titles.length === 1;
  return (
    <SheetCard title={isOne ? titles[0] : "药品"} caption={`${goods.size}种`} tools={<CardSummary forms={forms} />}>
      {titles.map((title, index) => (
        <View key={title} style={index > 0 ? KIVStyles.topLine : {}}>
          {!isOne && <KivText style={[TextStyles.subTitleStyle2, { paddingTop: Sizes.dp11 }]}>{title}</KivText>}
          {forms
            .filter((form) => titleOf(form) === title)
            .map((form, place) => (
              <Form key={form.id} form={form} isFirst={place === 0} />
            ))}
        </View>
      ))}
    </SheetCard>
  );
}

function Form({ form, isFirst }: { form: DispensingForm; isFirst: boolean }): ReactNode {
  const bloc = useSheetBloc();
  const state = bloc.currentState;
  const { dispensingFormItems: items = [] } = form;
  const usage = form.displayUsageInfo();
  return (
    <>
      {items.map((item, row) => {
        // On a sheet that was returned as a whole, a returned quantity reads 2盒; among other lines
        // it reads −2盒. The note is split off here because the infusion number has to go in front
        // of it.
        const { note, ...facts } = lineFacts(state, item, !state.invoiceDetail?.isUnDispensed);
        // If the form has groups 1 and 2, the note of a line in group 1 starts with 第1组; if all
        // grouped lines are in group 1, no number is shown. The joined note is a string, so the
        // memo of the row can compare it by value.
        return (
          <MedicineRow
            key={item.id}
            bloc={bloc}
            item={item}
            isFirst={isFirst && row === 0}
            note={joinTexts([groupText(item, items), note])}
            {...facts}
          />
        );
      })}
      {/* the usage that all its medicines have in common */}
      {usage ? <KivText style={[TextStyles.t14NT2, { paddingBottom: Sizes.dp11 }]}>{usage}</KivText> : null}
    </>
  );
}

/** The number of the medicine's infusion; empty if there is only one. */
const groupText = ({ groupId }: DispensingFormItem, items: readonly DispensingFormItem[]): string =>
  groupId && items.some((other) => other.groupId && other.groupId !== groupId) ? `第${groupId}组` : "";
