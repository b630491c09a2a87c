/*
 * Opens the address picker at the region given and turns the answer into details of a patient, ids
 * and names together.
 */
import { AddressPickerAddressInfo, showAddressPicker } from "@/base-ui/widgets/address/address-picker";
import type { PatientDetails } from "./patient-rules";

type Region = Pick<PatientDetails, "addressProvinceId" | "addressCityId" | "addressDistrictId">;

/** Asks for the region in which a patient lives or to which something is sent. */
export async function chooseRegion(region: Region): Promise<PatientDetails | undefined> {
  const { addressProvinceId, addressCityId, addressDistrictId } = region;
  const chosen = await showAddressPicker(
    new AddressPickerAddressInfo({ id: addressProvinceId }, { id: addressCityId }, { id: addressDistrictId }),
  );
  if (!chosen) return undefined;
  const { provinceInfo, cityInfo, districtInfo } = chosen;
  // All six keys are present even if a part is undefined, so spreading the result over a patient
  // also clears a city or district of the former region.
  return {
    addressProvinceId: provinceInfo?.id,
    addressProvinceName: provinceInfo?.name,
    addressCityId: cityInfo?.id,
    addressCityName: cityInfo?.name,
    addressDistrictId: districtInfo?.id,
    addressDistrictName: districtInfo?.name,
  };
}
