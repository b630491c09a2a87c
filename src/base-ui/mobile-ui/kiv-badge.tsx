import type { ReactNode } from "react";
import { Badge, type BadgeProps } from "../views/badge";

export interface KivBadgeProps extends Omit<BadgeProps, "value"> {
  /** no number */
  dot?: boolean | undefined;
  value?: number | undefined;
}

export const KivBadge = ({ dot, value, ...rest }: KivBadgeProps): ReactNode => (
  <Badge {...rest} value={dot ? "" : value} />
);
