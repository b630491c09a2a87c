// The parts of the areas that load a clinic's settings. They are in one file that is loaded late, because the first
// screen doesn't need them.
export { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
export { ShebaoAgent } from "@/data/shebao/shebao-agent";
export { InventoryPharmacyAgent } from "@/inventory/data/inventory-pharmacy-agent";
export { AppointmentSettingsAgent } from "@/registration/data/appointment-settings-agent";
export { OrderCloudAgent } from "@/statistics/data/order-cloud-agent";
