/** A module or a role. */
export interface PermissionItem {
  /** The service sends numbers or their texts. */
  id?: number | string;
  name?: string;
}

export interface RoleItem extends PermissionItem {
  moduleIds?: (number | string)[];
}

export const checkRoleIsSelected = (item: PermissionItem, list: readonly PermissionItem[]): boolean =>
  list.some(({ id }) => Number(id) === Number(item.id));

/** Each once, in the order of the roles; none that the clinic lacks. */
export function modulesOfRoles(roles: readonly RoleItem[], modules: readonly PermissionItem[]): PermissionItem[] {
  const ids = new Set(roles.flatMap(({ moduleIds = [] }) => moduleIds.map(Number)));
  return [...ids].flatMap((id) => modules.find((module) => Number(module.id) === id) ?? []);
}
