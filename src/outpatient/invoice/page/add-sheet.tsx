/*
 * Builds the list of things a doctor can add to a consultation sheet and runs the chosen one. The
 * list is worked out from the bloc's clinic settings and the doctor's configuration, then shown as
 * a grid in a bottom sheet. A tap closes that sheet with the tapped entry, and only then is the
 * entry's request sent to the bloc. Whether adding is possible at all is a separate check on the
 * state, which showAddSheet doesn't repeat, so callers have to make it first.
 */
import type { ReactNode } from "react";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { showModel } from "@/base-ui/sheet/bottom-sheet";
import { AssetImageView } from "@/base-ui/views/asset-image";
import { GridView } from "@/base-ui/views/grid-view";
import { KivText } from "@/base-ui/views/kiv-text";
import { KivView } from "@/base-ui/views/kiv-view";
import type { OutpatientConfig } from "@/data/medical-record/field-config";
import { isNotZero } from "@/data/settings/switches";
import { Colors } from "@/theme/colors";
import { KIVStyles } from "@/theme/kiv-styles";
import type { PictureName } from "@/theme/picture-names";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import type { OutPatientInvoicePageBloc, State } from "../bloc/invoice-bloc";

interface PrescriptionTypeItemProps {
  title: string;
  iconName: PictureName;
  onClick: () => void;
}

/** One choice in the dialog, such as a kind of prescription. */
const PrescriptionTypeItem = ({ title, iconName, onClick }: PrescriptionTypeItemProps): ReactNode => (
  <KivView style={{ alignItems: "center", gap: Sizes.dp8, paddingVertical: Sizes.dp12 }} onClick={onClick}>
    <KivView
      style={{
        ...KIVStyles.centerChild,
        width: Sizes.dp48,
        height: Sizes.dp48,
        borderRadius: Sizes.dp6,
        backgroundColor: Colors.mainColor,
      }}
    >
      <AssetImageView name={iconName} style={{ width: Sizes.dp24, height: Sizes.dp24 }} />
    </KivView>
    <KivText style={TextStyles.t14NT1}>{title}</KivText>
  </KivView>
);

/**
 * Pairs what the grid shows with the bloc request to run, so that a new kind needs only one more
 * entry in choicesOf.
 */
interface Choice {
  title: string;
  iconName: PictureName;
  add: () => void;
}

/** What the doctor's settings offer. Without any setting all kinds of prescriptions are there. */
export function choicesOf(bloc: OutPatientInvoicePageBloc, { prescription }: Partial<OutpatientConfig> = {}): Choice[] {
  const { settings } = bloc.currentState.clinicBasicSetting?.outpatient ?? {};
  // An entry whose show is left out or undefined is offered, so products and templates stay
  // whatever the settings say.
  const kinds: (Choice & { show?: boolean | undefined })[] = [
    {
      title: "西药处方",
      iconName: "prescription_western",
      show: prescription?.showWesternSwitch,
      add: () => bloc.requestAddPrescriptionWestern(),
    },
    {
      title: "输注处方",
      iconName: "prescription_infusion",
      // a clinic may give no infusions at all
      show: isNotZero(settings?.infusion, 1) && (prescription?.showInfusionSwitch ?? true),
      add: () => bloc.requestAddPrescriptionInfusion(),
    },
    {
      title: "中药处方",
      iconName: "prescription_chinese",
      show: prescription?.showChineseSwitch,
      add: () => bloc.requestAddPrescriptionChinese(),
    },
    {
      title: "外治处方",
      iconName: "prescription_external",
      show: prescription?.showExternalSwitch,
      add: () => bloc.requestAddPrescriptionExternal(),
    },
    {
      title: "诊疗项目",
      iconName: "prescription_products",
      add: () => bloc.requestAddProduct({ fromAddBtn: true }),
    },
    { title: "处方模板", iconName: "prescription_template", add: () => bloc.requestInvoiceTemplate() },
  ];
  // The default applies to undefined only. With no prescription settings, showWesternSwitch is
  // undefined and the western entry stays; with showWesternSwitch false it is dropped. The order
  // of the entries is kept.
  return kinds.filter(({ show = true }) => show);
}

export const canAddTo = (state: State): boolean =>
  state.notLockingIsEditing && !state.orderIsLocking && !state.disableAddPrescription;

/** Asks what to add, and has it added. */
export async function showAddSheet(bloc: OutPatientInvoicePageBloc): Promise<void> {
  // Taken once before the sheet opens, so a later change of the settings doesn't alter a grid that
  // is already on screen.
  const choices = choicesOf(bloc, bloc.currentState.outpatientConfig);
  const choice = await showModel<Choice>({
    title: "添加",
    showRadius: true,
    view: (
      <GridView crossAxisCount={3} style={{ padding: Sizes.dp8 }}>
        {choices.map((item) => (
          <PrescriptionTypeItem key={item.title} {...item} onClick={() => KIVNavigator.pop(item)} />
        ))}
      </GridView>
    ),
  });
  // Without a choice nothing is added.
  choice?.add();
}
