/*
 * Loads a hospital stay and shows it in a bottom panel. `show` asks for the stay, its diagnoses
 * and its orders under one loading dialog and passes on whatever has arrived. The component keeps
 * no state and copes with gaps in its props, so a partial failure leads to a shorter panel instead
 * of a message. Only if nothing arrives does the loading dialog report the failure, and no panel
 * opens.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { SheetCard } from "@/base-ui/panel/sheet-card";
import { showBottomPanel } from "@/base-ui/sheet/bottom-panel";
import { BottomSheetHelper } from "@/base-ui/sheet/sheet-bars";
import { LoadingDialog } from "@/base-ui/toast/loading-dialog";
import { KivText } from "@/base-ui/views/kiv-text";
import { SafeAreaBottomView } from "@/base-ui/views/safe-area-view";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import { HospitalAgent } from "@/data/hospital/hospital-agent";
import type {
  HospitalAdvice,
  HospitalDoctorDiagnosisDetail,
  HospitalizationInformationDetail,
} from "@/data/hospital/hospital-records";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { TextStyles } from "@/theme/text-styles";
import { MedicalRecordItem } from "@/views/patient/medical-record-item";

interface HospitalHistoryDialogProps {
  /** Members are undefined if they couldn't be loaded. */
  hospitalRegisterDetail: HospitalizationInformationDetail | undefined;
  diagnosisDetail: HospitalDoctorDiagnosisDetail[] | undefined;
  patientOrderDetail: HospitalAdvice[] | undefined;
}

/** Shows a hospital stay without allowing changes. */
export function HospitalHistoryDialog(props: HospitalHistoryDialogProps): ReactNode {
  // A list that couldn't be loaded is treated like an empty one, and its card is left out. The
  // cards for doctor and stay are drawn even without `stay`, with undefined contents.
  const { hospitalRegisterDetail: stay, diagnosisDetail = [], patientOrderDetail: advices = [] } = props;
  // Entries without a disease are dropped before the types are collected, so no type is listed
  // with nothing beside it.
  const diagnoses = diagnosisDetail.filter(({ diseaseName }) => diseaseName);
  // Gives one row per type in order of first appearance, since a `Set` keeps the order of
  // insertion: types A, B, A lead to the rows A and B. A missing type stays undefined here; the
  // row and its filter both replace it by 诊断, which is how such entries find their row.
  const diagnosisTypes = [...new Set(diagnoses.map(({ typeName }) => typeName))];
  return (
    <View style={{ flex: 1, backgroundColor: Colors.window_bg }}>
      {BottomSheetHelper.createTitleBar("就诊详情")}
      <KivScrollView style={{ flex: 1 }} showsVerticalScrollIndicator={false}>
        <SheetCard title="医生信息">
          <MedicalRecordItem title="医生" content={stay?.doctorName} />
          <MedicalRecordItem title="科室" content={stay?.departmentName} />
        </SheetCard>
        <SheetCard title="住院信息">
          <MedicalRecordItem title="状态" content={stay?.statusDisplayName} />
          <MedicalRecordItem title="入院时间" content={stay?.registerTime?.format("yyyy-MM-dd")} />
          {stay?.dischargeTime && (
            <>
              <MedicalRecordItem title="出院时间" content={stay.dischargeTime.format("yyyy-MM-dd")} />
              <MedicalRecordItem title="出院原因" content={stay.dischargeReason} />
            </>
          )}
          <MedicalRecordItem title="住院天数" content={stay?.inpatientDays ? `${stay.inpatientDays}天` : undefined} />
        </SheetCard>
        {diagnosisTypes.length > 0 && (
          <SheetCard title="诊断">
            {diagnosisTypes.map((type = "诊断") => (
              <MedicalRecordItem
                key={type}
                title={type}
                content={diagnoses
                  .filter(({ typeName = "诊断" }) => typeName === type)
                  .map(diagnosisText)
                  .join("\n")}
              />
            ))}
          </SheetCard>
        )}
        {advices.length > 0 && (
          <SheetCard title="医嘱">
            <View style={{ gap: Sizes.dp12, paddingVertical: Sizes.dp12 }}>
              {advices.map(({ id, name, usage }) => (
                <View key={id}>
                  <KivText style={TextStyles.t16NT1}>{name}</KivText>
                  {!!usage && <KivText style={TextStyles.t14NT2}>{usage}</KivText>}
                </View>
              ))}
            </View>
          </SheetCard>
        )}
        <View style={{ height: Sizes.dp8 }} />
      </KivScrollView>
      <SafeAreaBottomView />
    </View>
  );
}

/**
 * A primary diagnosis is marked in front, as in "[主]肺炎". The caller has already removed entries
 * without `diseaseName`, which would print as "undefined" here.
 */
const diagnosisText = ({ diseaseName, isPrimary }: HospitalDoctorDiagnosisDetail): string =>
  `${isPrimary ? "[主]" : ""}${diseaseName}`;

/** `patientOrderId`: the visit that belongs to the stay */
HospitalHistoryDialog.show = async (patientOrderId: string): Promise<void> => {
  const loading = new LoadingDialog("正在加载...");
  loading.show(500);
  // Each request catches its own failure, because a single rejection would make `Promise.all`
  // reject and lose the other answers. They run side by side, so the wait is that of the slowest
  // one.
  const [hospitalRegisterDetail, diagnosisDetail, patientOrderDetail] = await Promise.all([
    HospitalAgent.getHospitalizationInformation(patientOrderId).catchIgnore(),
    HospitalAgent.getHospitalDoctorDiagnosisDetail({ patientOrderId }).catchIgnore(),
    HospitalAgent.getHospitalDoctorAdviceDetail({ patientOrderId }).catchIgnore(),
  ]);
  // One answer is enough to go on. An empty list is truthy and counts as an answer, so a stay
  // without diagnoses or orders isn't mistaken for a failure.
  if (!hospitalRegisterDetail && !diagnosisDetail && !patientOrderDetail) return loading.fail("加载失败");
  // Read before `hide`, so that closing the dialog here can't influence the value. If it is set,
  // the panel isn't opened, even though the data has arrived.
  const { isLeft } = loading;
  await loading.hide();
  if (isLeft) return;
  await showBottomPanel(
    <HospitalHistoryDialog
      hospitalRegisterDetail={hospitalRegisterDetail}
      diagnosisDetail={diagnosisDetail}
      patientOrderDetail={patientOrderDetail}
    />,
  );
};
