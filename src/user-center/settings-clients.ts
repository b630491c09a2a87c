// What loads a clinic's settings. It is in one file that is loaded late, because the first screen doesn't need it.

export { InventoryPharmacyAgent } from "@/data/goods/inventory-pharmacy-agent";
export { AppointmentSettingsAgent } from "@/data/settings/appointment-settings-agent";
export { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
export { ShebaoAgent } from "@/data/shebao/shebao-agent";
