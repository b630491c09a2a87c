/*
 * Shows a bottom sheet in which a child's guardian is entered or changed, and hands the result
 * back through a promise. The inputs write straight into one guardian object held by the
 * component, not into React state. A JSON text taken at the start is compared with that object to
 * tell whether anything was changed. Confirming checks the entries first and closes the sheet only
 * if they are acceptable.
 */
import type { ReactNode } from "react";
import { openWork } from "@/base-business/open-work";
import { BaseComponent } from "@/base-ui/base-component";
import { KIVNavigator } from "@/base-ui/navigator/kiv-navigator";
import { AgeWheelHelper, PickerSheet } from "@/base-ui/pickers/wheel-sheet";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem, ListSettingItemStyle } from "@/base-ui/settings/list-setting-item";
import { showBottomSheet } from "@/base-ui/sheet/bottom-sheet";
import { Toast } from "@/base-ui/toast/toast";
import { StringUtils } from "@/base-ui/utils/string-utils";
import { JsonMapper } from "@/common-base-module/json-mapper";
import { PatientGuardianDetail } from "@/data/patient/patient";
import { GuardianTypePicker } from "@/views/patient/guardian-type-picker";

const relations = ["父亲", "母亲", "祖父母", "外祖父母", "其他"].map((label) => ({ label }));

/** Asks for the guardian of a child. */
export class GuardianSheet extends BaseComponent<{ guardian: PatientGuardianDetail | undefined }> {
  private readonly guardian = copyOf(this.props.guardian);
  /**
   * Has to stay below guardian, because class fields are initialised in the order they are
   * written. Being a string, it isn't touched by later edits to the object.
   */
  private readonly former = JSON.stringify(this.guardian);

  /** Answers the guardian, or nothing when the sheet is closed. */
  static show(guardian: PatientGuardianDetail | undefined): Promise<PatientGuardianDetail | undefined> {
    return showBottomSheet(<GuardianSheet guardian={guardian} />);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Follows this component as open work; handing the result to addDisposable ties it to the
    // component's own clean-up.
    this.addDisposable(openWork.followPage(this));
  }

  hasUnsavedWork(): boolean {
    // Compares content, so changing an existing name and then typing the old one again counts as
    // no change.
    return JSON.stringify(this.guardian) !== this.former;
  }
  /**
   * Gives the entries as they stand, without the checks that confirm makes, so the name may still
   * be empty here.
   */
  written(): PatientGuardianDetail | undefined {
    return this.hasUnsavedWork() ? this.guardian : undefined;
  }

  /**
   * A name of spaces counts as missing. The phone number is optional and is checked only when
   * there is one. An arrow function keeps this bound when the title bar calls it.
   */
  private readonly confirm = (): void => {
    const { name, mobilePhone } = this.guardian;
    if (!name?.trim()) void Toast.show("请填写监护人姓名", { warning: true });
    else if (mobilePhone && !StringUtils.validateMobile(mobilePhone))
      void Toast.show("手机号格式不正确", { warning: true });
    else KIVNavigator.pop(this.guardian);
  };

  private readonly chooseRelation = async (): Promise<void> => {
    const relation = await showBottomSheet<string>(
      <GuardianTypePicker options={relations} defaultValue={this.guardian.relationName} />,
    );
    if (!relation) return;
    this.guardian.relationName = relation;
    // The relation lives outside React state, so the row shows the new value only after a forced
    // render.
    this.forceUpdate();
  };

  override render(): ReactNode {
    const { name, relationName, mobilePhone } = this.guardian;
    return (
      <PickerSheet>
        {AgeWheelHelper.creatTitleBar(this.confirm)}
        <ListSettingEditItem
          title="姓名"
          starTitle
          content={name}
          contentHint="监护人姓名"
          maxLength={20}
          bottomLine
          onChanged={(text) => {
            this.guardian.name = text;
          }}
        />
        <ListSettingItem
          title="关系"
          content={relationName}
          contentHint="请选择"
          itemStyle={ListSettingItemStyle.expandIcon}
          bottomLine
          onClick={() => void this.chooseRelation()}
        />
        <ListSettingEditItem
          title="手机"
          content={mobilePhone}
          contentHint="监护人手机号"
          keyboardType="phone-pad"
          maxLength={20}
          onChanged={(text) => {
            // Clearing the input leaves an empty list, not a list with an empty text in it.
            this.guardian.mobiles = text ? [text] : [];
          }}
        />
      </PickerSheet>
    );
  }
}

/**
 * The default covers undefined, so a child without a guardian starts with a blank one.
 */
const copyOf = (guardian: PatientGuardianDetail = new PatientGuardianDetail()): PatientGuardianDetail =>
  JsonMapper.deserialize(PatientGuardianDetail, guardian);
