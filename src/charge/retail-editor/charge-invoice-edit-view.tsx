/*
 * Draws the editable body of a sale: one card for the ordinary items, with the buttons for adding,
 * and then a card for each formula. The sheet comes from the bloc in the context and is divided by
 * `sectionsOf`; a section with `herbs` is a formula. The components keep no state of their own.
 * Clicks go back to the bloc as requests, and the lines get what they show from `saleLineFacts`.
 */
import { View } from "@host";
import { type ReactNode, useContext } from "react";
import { AddButton, CardTool, CardTools, SheetCard } from "@/base-ui/panel/sheet-card";
import { KIVUtils } from "@/base-ui/utils/kiv-utils";
import { RightArrowView } from "@/base-ui/views/icon-font";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import { commonToothWidth } from "@/base-ui/widgets/tooth/tooth-numbers";
import { partnerOf } from "@/data/goods/pharmacy";
import { joinTexts } from "@/outpatient/data/medicine/usage-text";
import { KIVStyles } from "@/theme/kiv-styles";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";
import type { ChargeForm } from "../data/charge-records";
import { AirPharmacyPrescriptionForm } from "../sheet/page/air-pharmacy-prescription-form";
import { OrderDelivery } from "../sheet/page/order-delivery";
import { SectionTools } from "../sheet/page/section-cards";
import { herbNames, herbsText, type SheetSection, sectionsOf } from "../sheet/page/sheet-sections";
import { isHerb } from "../utils/processing";
import { ChargeInvoiceEditViewBloc } from "./charge-invoice-edit-view-bloc";
import { SaleLine, saleLineFacts } from "./sale-line";

/** The lines of a sale, which can be changed here. Formulas are edited on their own page. */
export function ChargeInvoiceEditView(): ReactNode {
  const bloc = useContext<ChargeInvoiceEditViewBloc>(ChargeInvoiceEditViewBloc.Context);
  const { detailData: sheet } = bloc.currentState;
  // Until the sheet is there, there are no sections. The card for items is drawn nevertheless, so
  // the buttons for adding don't depend on existing lines.
  const sections = sheet ? sectionsOf(sheet) : [];
  // The first section without herbs supplies the items card. It is undefined if the sale has none,
  // for instance when it consists of formulas alone.
  const items = sections.find(({ herbs }) => !herbs);
  return (
    <>
      <ItemsCard bloc={bloc} section={items} />
      {sections.map(
        (section) => section.herbs && <ChinesePrescriptionItem key={section.key} bloc={bloc} section={section} />,
      )}
    </>
  );
}

interface CardProps {
  bloc: ChargeInvoiceEditViewBloc;
}

/**
 * Without a section the card has no tools and no lines, just the row of buttons, which then also
 * goes without its dividing line. The button for an outside pharmacy depends on `canOrderOutside`.
 */
function ItemsCard({ bloc, section }: CardProps & { section: SheetSection | undefined }): ReactNode {
  const state = bloc.currentState;
  const lines = section?.lines ?? [];
  // Calculated once over the teeth of all lines, so that every line gets the same width for them.
  const toothWidth = commonToothWidth(lines.map(({ item }) => item.toothNos));
  return (
    <SheetCard title="收费项目" tools={section && <SectionTools section={section} />}>
      {lines.map(({ form, item }) => (
        <SaleLine
          key={item.compareKey()}
          bloc={bloc}
          item={item}
          toothWidth={toothWidth}
          {...saleLineFacts(state, form, item)}
        />
      ))}
      <View style={{ ...KIVStyles.rowAlignCenter, ...(lines.length > 0 && KIVStyles.topLine) }}>
        <AddButton text="添加收费项" onClick={() => bloc.requestAddNewChargeItem()} />
        <AddButton text="中药处方" onClick={() => bloc.requestEditHerbs()} />
        {state.canOrderOutside && (
          <AddButton text="空中药房" onClick={() => bloc.requestAddAirPharmacyPrescriptionForm()} />
        )}
      </View>
    </SheetCard>
  );
}

/**
 * A formula of the clinic shows its herbs as lines that can be changed here. An order for an
 * outside pharmacy just names them in a text, and its herbs are changed on the page that opens
 * with a click on the summary. That click passes the form; without it, the same request would
 * begin a new formula.
 */
function ChinesePrescriptionItem({ bloc, section }: CardProps & { section: SheetSection }): ReactNode {
  // The cast relies on the caller, which draws this card just for sections that have `herbs`.
  const form = section.herbs as ChargeForm;
  // Can be empty, in which case the line for it is left out below.
  const usage = form.displayUsageInfo();
  return (
    <View scrollName={form.compareKey()}>
      <SheetCard
        title={section.title}
        caption={joinTexts(
          [form.specification?.replace("中药", ""), form.vendor__?.vendorName ?? partnerOf(form)],
          "，",
        )}
        tools={
          <>
            <SectionTools section={section} />
            <CardTools>
              <CardTool icon="trash" label="删除处方" onClick={() => bloc.requestDeleteChargeForm(form)} />
            </CardTools>
          </>
        }
      >
        {!form.isAirPharmacy && <HerbLines bloc={bloc} form={form} />}
        <KivView
          airTestKey={herbsText(form)}
          style={{ paddingVertical: Sizes.dp11 }}
          onClick={() => bloc.requestEditHerbs(form)}
        >
          <View style={KIVStyles.rowAlignCenter}>
            <KivText style={[TextStyles.t16NT1, { flex: 1 }]}>{herbsText(form)}</KivText>
            <RightArrowView style={{ marginRight: -Sizes.dp2 }} />
          </View>
          {form.isAirPharmacy && (
            <KivText style={[TextStyles.t14NT3, { marginTop: Sizes.dp2, wordBreak: "keep-all" }]}>
              {herbNames(form)}
            </KivText>
          )}
          {usage ? <KivText style={[TextStyles.t14NT2, { marginTop: Sizes.dp2 }]}>{usage}</KivText> : null}
        </KivView>
        {form.isAirPharmacy ? <AirPharmacyPrescriptionForm form={form} /> : <OrderDelivery form={form} />}
        <FeeLines form={form} />
      </SheetCard>
    </View>
  );
}

/** The herbs of a formula, as lines. */
function HerbLines({ bloc, form }: CardProps & { form: ChargeForm }): ReactNode {
  // Lines that aren't herbs are filtered out here and drawn by `FeeLines`, which uses the opposite
  // condition, so no line appears in both. The tooth width is 0 because no room is reserved for
  // teeth. A form without items yields undefined, which React draws as nothing.
  const state = bloc.currentState;
  return form.chargeFormItems
    ?.filter(isHerb)
    .map((item) => (
      <SaleLine key={item.compareKey()} bloc={bloc} item={item} toothWidth={0} {...saleLineFacts(state, form, item)} />
    ));
}

/** What an outside pharmacy takes beside the herbs. */
function FeeLines({ form }: { form: ChargeForm }): ReactNode {
  // These lines show a name and a total price and can't be edited, which is why no bloc is passed.
  // They are drawn for every formula, but a formula that consists of herbs alone adds nothing
  // here.
  return form.chargeFormItems
    ?.filter((item) => !isHerb(item))
    .map((item) => (
      <MedicalRecordItem
        key={item.compareKey()}
        title={item.displayName}
        afterContent={<KivText style={TextStyles.t16NT1}>{KIVUtils.formatPrice(item.totalPrice)}</KivText>}
      />
    ));
}
