export { KIVNetworkPageContentStatus } from "@/bloc/content-status";
