// What the clinic's configurations need of the areas, in one late file: the first screen waits for none of it.
export { OnlinePropertyConfigProvider } from "@/data/settings/online-property-config-provider";
export { ShebaoAgent } from "@/data/shebao/shebao-agent";
export { InventoryPharmacyAgent } from "@/inventory/data/inventory-pharmacy-agent";
export { AppointmentSettingsAgent } from "@/registration/data/appointment-settings-agent";
export { OrderCloudAgent } from "@/statistics/data/order-cloud-agent";
