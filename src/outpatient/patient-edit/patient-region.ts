import { AddressPickerAddressInfo, showAddressPicker } from "@/base-ui/widgets/address/address-picker";
import type { Patient } from "@/data/patient/patient";
import type { PatientDetails } from "./patient-rules";

/** Has the region chosen in which a patient lives. */
export async function chooseRegion(patient: Patient): Promise<PatientDetails | undefined> {
  const { addressProvinceId, addressCityId, addressDistrictId } = patient;
  const chosen = await showAddressPicker(
    new AddressPickerAddressInfo({ id: addressProvinceId }, { id: addressCityId }, { id: addressDistrictId }),
  );
  if (!chosen) return undefined;
  const { provinceInfo, cityInfo, districtInfo } = chosen;
  return {
    addressProvinceId: provinceInfo?.id,
    addressProvinceName: provinceInfo?.name,
    addressCityId: cityInfo?.id,
    addressCityName: cityInfo?.name,
    addressDistrictId: districtInfo?.id,
    addressDistrictName: districtInfo?.name,
  };
}
