/*
 * Draws the form for inviting a new member, with a name, a mobile number, roles and modules. Typed
 * texts and taps go to the page's bloc as requests, and the two choice rows show the roles and
 * modules held in its current state. The only limits set here are on length and digits; finishing
 * is left to the bloc.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { AppBarButton } from "@/base-ui/buttons/app-bar-button";
import { NumberKeyboardBuilder } from "@/base-ui/keyboards/number-keyboard";
import { BaseBlocPage } from "@/base-ui/pages/base-page";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import type { TextFormatter } from "@/base-ui/text-input/formatters";
import { Colors } from "@/theme/colors";
import { Sizes } from "@/theme/sizes";
import { AddClinicEmployeePageBloc } from "./add-clinic-employee-page-bloc";
import type { PermissionItem } from "./data/invitation";

/**
 * An edit that would bring in a non-digit or a twelfth digit is refused as a whole by returning
 * the old text. The empty text matches, so the field can be cleared. Short numbers such as "139"
 * also pass, since they occur while typing.
 */
const mobileDigits: TextFormatter = (oldText, newText) => (/^\d{0,11}$/.test(newText) ? newText : oldText);
const numberKeyboard = new NumberKeyboardBuilder();
/**
 * Despite the names roleIds and moduleIds, the state holds whole items, so their names can be read
 * directly. An empty list gives an empty text.
 */
const namesOf = (items: readonly PermissionItem[]) => items.map(({ name }) => name).join("、");

/** Invites somebody to the clinic. Returns the new employee's id. */
export class AddClinicEmployee extends BaseBlocPage<AddClinicEmployeePageBloc> {
  override bloc = new AddClinicEmployeePageBloc();

  override getAppBarTitle(): string {
    return "邀请新成员";
  }
  override getRightAppBarIcons(): ReactNode[] {
    return [<AppBarButton key="finish" text="完成" onClick={() => this.bloc.requestFinishTap()} />];
  }
  override getBottomSafeAreaColor(): string {
    return Colors.window_bg;
  }

  override renderContent(): ReactNode {
    const { roleIds, moduleIds } = this.bloc.currentState;
    return (
      <View>
        <ListSettingEditItem
          title="姓名"
          starTitle
          bottomLine
          contentHint="请填写成员姓名"
          maxLength={20}
          onChanged={(name) => this.bloc.requestChangeEmployeeName(name)}
        />
        <ListSettingEditItem
          title="手机号"
          starTitle
          contentHint="请填写成员电话"
          maxLength={11}
          formatter={mobileDigits}
          customKeyboardBuilder={numberKeyboard}
          onChanged={(phone) => this.bloc.requestChangeEmployeePhone(phone)}
        />
        {/* above the modules, because choosing roles replaces them */}
        <ListSettingItem
          title="角色"
          bottomLine
          style={{ marginTop: Sizes.dp8 }}
          content={namesOf(roleIds)}
          contentHint="请选择"
          itemStyle={ListSettingItemStyle.expandIcon}
          onClick={() => this.bloc.requestChangeEmployeeRoleIds()}
        />
        <ListSettingItem
          title="权限模块"
          content={namesOf(moduleIds)}
          contentHint="请选择"
          itemStyle={ListSettingItemStyle.expandIcon}
          onClick={() => this.bloc.requestChangeEmployeeModuleIds()}
        />
      </View>
    );
  }
}
