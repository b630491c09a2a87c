/*
 * Shows controls for medical records: tooth numbers, attachments, treatment cards and the doctor
 * dialogs. The rows keep their data in local state, and only added pictures leave the page,
 * uploaded to a folder named after the current clinic. The doctor buttons load the clinic's
 * doctors on each tap and open the dialog once they have arrived.
 */
import { View } from "@host";
import { type ReactNode, useState } from "react";
import { OssUpdateModules } from "@/base-business/oss-folders";
import { session } from "@/base-business/session";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { ImageUpdateView } from "@/base-ui/widgets/images/image-update-view";
import { DoctorDepartmentSelectDialog } from "@/base-ui/widgets/selection/doctor-department-select-dialog";
import { CardItemType, ItemCardSelection } from "@/base-ui/widgets/selection/item-card-selection";
import { KivToothView } from "@/base-ui/widgets/tooth/kiv-tooth-view";
import { commonToothWidth } from "@/base-ui/widgets/tooth/tooth-numbers";
import { KivToothPanelView } from "@/base-ui/widgets/tooth/tooth-panel";
import type { AttachmentItem } from "@/data/attachment-item";
import { KivImagePicker } from "@/shared/image-picking/image-picker";
import { Sizes } from "@/theme/sizes";
import { ClinicAgent } from "@/user-center/clinic-agent";
import { Kept, Opener, PageGround, Sample } from "./sample";

const treatments = ["洁治", "充填", "根管治疗", "拔牙", "全冠修复", "种植"];

/** Rows with tooth numbers, whose crosses are aligned. */
function Teeth(): ReactNode {
  // The index joins each entry to its title in treatments, of which the first four are used. It is
  // also the React key, which works because rows are neither moved nor removed.
  const [items, setItems] = useState([[11, 12, 21], [46], [51, 52, 61, 62], []]);
  const width = commonToothWidth(items);
  // A row offers the teeth of the other rows for copying, without itself and without empty rows:
  // row 0 offers [46] and [51, 52, 61, 62]. with() returns a new array, so React sees the change,
  // and the other rows keep their teeth.
  return items.map((toothNos, row) => (
    <ListSettingItem
      key={row}
      title={treatments[row]}
      bottomLine
      contentBuilder={() => (
        <KivToothView
          toothNos={toothNos}
          width={width}
          copyToothNos={items.filter((other, index) => index !== row && other.length > 0)}
          onChange={(changed) => setItems(items.with(row, changed))}
        />
      )}
    />
  ));
}

function Attachments(): ReactNode {
  const [images, setImages] = useState<AttachmentItem[]>([]);
  const add = async () => {
    const folder = `${session.clinic?.clinicId}/${OssUpdateModules.MEDICAL_RECORD}`;
    const picture = await KivImagePicker.pickImageAndUpload(undefined, folder);
    // The updater form adds to the list as it is after the upload, so pictures added meanwhile
    // stay. Without a picture the list is left unchanged.
    if (picture) setImages((before) => [...before, { url: picture.url }]);
  };
  return (
    <ListSettingItem
      title="附件"
      bottomLine
      contentBuilder={() => (
        <ImageUpdateView
          ableUpdate
          imageList={images}
          onUpdate={add}
          onDelete={(index) => setImages(images.filter((_, other) => other !== index))}
        />
      )}
    />
  );
}

/**
 * The type argument is spelled out because undefined alone would give a Kept that cannot store the
 * chosen string.
 */
const Treatment = ({ type }: { type: CardItemType }): ReactNode => (
  <Kept<string | undefined> value={undefined}>
    {(value, keep) => (
      <ItemCardSelection type={type} title="项目" list={treatments} selectItem={value} onSelected={keep} />
    )}
  </Kept>
);

export const RecordsSection = (): ReactNode => (
  <>
    <PageGround>
      <Teeth />
      <View style={{ height: Sizes.dp8 }} />
      <Attachments />
      <Treatment type={CardItemType.SingleSelection} />
      <Treatment type={CardItemType.SelectWithSearch} />
    </PageGround>
    <Sample label="牙位">
      <Opener text="面板" open={() => KivToothPanelView.show({ toothNos: [11] })} />
    </Sample>
    <Sample label="医生">
      <Opener
        text="搜索"
        open={async () =>
          DoctorDepartmentSelectDialog.show({ allDoctorsInfo: await ClinicAgent.getClinicAllDoctorsRegfee() })
        }
      />
      <Opener
        text="短列表"
        open={async () =>
          DoctorDepartmentSelectDialog.showV2({ allDoctorsInfo: await ClinicAgent.getClinicAllDoctorsRegfee() })
        }
      />
    </Sample>
  </>
);
