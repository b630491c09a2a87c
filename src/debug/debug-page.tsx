import type { ReactNode } from "react";
import { MissingPage } from "@/base-ui/pages/missing-page";

export const DebugPage = (): ReactNode => <MissingPage title="开发者调试" />;
