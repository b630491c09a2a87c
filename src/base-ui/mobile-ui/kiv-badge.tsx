/*
 * Wraps the kit's badge so that a flag can ask for the dot; the flag takes precedence over a
 * number.
 */
import type { ReactNode } from "react";
import { Badge, type BadgeProps } from "../views/badge";

export interface KivBadgeProps extends Omit<BadgeProps, "value"> {
  /** shows a dot instead of a number */
  dot?: boolean | undefined;
  value?: number | undefined;
}

export const KivBadge = ({ dot, value, ...rest }: KivBadgeProps): ReactNode => (
  <Badge {...rest} value={dot ? "" : value} />
);
