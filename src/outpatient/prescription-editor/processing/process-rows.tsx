import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { ChargeAgent } from "@/charge/data/charge-agent";
import type { ProcessRule } from "@/charge/data/charge-settings";
import type {
  ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
} from "@/outpatient/data/prescription/prescription-forms";
import { TextStyles } from "@/theme/text-styles";
import { BagCountRows } from "@/views/processing/bag-count-rows";
import { totalLeads } from "@/views/processing/bag-rules";
import { RuleTiles } from "@/views/processing/rule-tiles";

export interface ProcessOptions {
  chinesePrescriptionUsage: ChinesePrescriptionUsage;
  /** changed in place */
  process: ChinesePrescriptionProcessingInfoRsp;
}

/** For clinics that don't distinguish ways of processing herbs. */
const defaultCanProcess: ProcessRule = { name: "加工", type: 999 };

const isSub = (rule: ProcessRule, { name }: ProcessRule) => name !== rule.name;

/** Whether the processing is complete. If not, tells the user what is missing. */
export function checkProcess({ isDecoction, usageType }: ChinesePrescriptionProcessingInfoRsp): boolean {
  if (!isDecoction || usageType !== undefined) return true;
  void Toast.show("请选择加工方式", { warning: true });
  return false;
}

/** Whether the pharmacy processes the herbs, and how. */
export class ProcessRows extends BaseComponent<ProcessOptions> {
  protected readonly process = this.props.process;
  /** kept so that it comes back when the processing is switched on again */
  private _contactMobile = this.process.contactMobile;
  /** absent while they are loading */
  protected processRules = ChargeAgent.getProcessRulesSync();
  private hasFailed = false;

  override componentDidMount(): void {
    super.componentDidMount();
    // the clinic may have rules by now
    if (!this.processRules?.length) void this.loadRules();
  }

  private readonly loadRules = async (): Promise<void> => {
    this.hasFailed = false;
    this.processRules = undefined;
    this.requestRender();
    try {
      this.processRules = await ChargeAgent.getProcessRules(false);
      this.takeDefaultRule();
    } catch {
      this.hasFailed = true;
    }
    this.requestRender();
  };

  /** Chooses the default if the clinic has no rules. */
  private takeDefaultRule(): void {
    const { isDecoction, usageType } = this.process;
    if (isDecoction && !usageType && this.processRules?.length === 0) this.changeProcessUsage(defaultCanProcess);
  }

  protected change(change: { [field in keyof ChinesePrescriptionProcessingInfoRsp]?: unknown }): void {
    Object.assign(this.process, change);
    this.requestRender();
  }

  protected handleChangeProcess(isDecoction: boolean): void {
    if (isDecoction) this.change({ isDecoction });
    else
      this.change({ isDecoction, usageType: undefined, usageSubType: undefined, processName: "", contactMobile: "" });
    this.takeDefaultRule();
  }

  /** Chooses a way of processing with its first kind. Tapping it again keeps the chosen kind. */
  private readonly changeProcessUsage = (rule: ProcessRule): void => {
    const { type, name, children: [first] = [] } = rule;
    const { usageType } = this.process;
    // a first kind with the rule's name has no button of its own, so the rule's button chooses it
    if (type === usageType && (!first || isSub(rule, first))) return;
    const kind = { usageType: type, usageSubType: first?.subType, processName: first?.name ?? name };
    this.change({ isDecoction: true, contactMobile: type ? this._contactMobile : undefined, ...kind });
    if (type !== usageType) this.ruleChanged(rule);
  };

  /** Called when another way of processing was chosen. Here the doctor sets the number of bags himself. */
  protected ruleChanged(_rule: ProcessRule): void {}

  private readonly changeProcessUsageSub = ({ subType, name }: ProcessRule): void =>
    this.change({ usageSubType: subType, processName: name });

  override render(): ReactNode {
    const { isDecoction } = this.process;
    return (
      <>
        <ListSettingItem
          title="由药房加工"
          bottomLine
          endIcon={() => <KivSwitch checked={!!isDecoction} onChange={(isOn) => this.handleChangeProcess(isOn)} />}
        />
        {isDecoction && this.renderProcessing()}
      </>
    );
  }

  private renderProcessing(): ReactNode {
    const { usageType, usageSubType, contactMobile, processRemark } = this.process;
    const rules = this.processRules?.length === 0 ? [defaultCanProcess] : (this.processRules ?? []);
    const chosen = rules.find(({ type }) => type === usageType);
    const processSubRules = chosen?.children?.filter((kind) => isSub(chosen, kind)) ?? [];
    return (
      <>
        <ListSettingItem title="方式" bottomLine contentBuilder={() => this.renderRules(rules)} />
        {processSubRules.length > 0 && (
          <ListSettingItem
            title="工艺"
            bottomLine
            contentBuilder={() => (
              <RuleTiles
                rules={processSubRules}
                isChosen={(rule) => rule.subType === usageSubType}
                onClick={this.changeProcessUsageSub}
              />
            )}
          />
        )}
        {this.renderBags()}
        <ListSettingEditItem
          title="联系电话"
          content={contactMobile}
          contentHint="取药时联系"
          keyboardType="phone-pad"
          maxLength={20}
          bottomLine
          onChanged={(text) => {
            this.process.contactMobile = text;
            this._contactMobile = text;
          }}
        />
        <ListSettingEditItem
          title="备注"
          content={processRemark}
          contentHint="给药房的说明"
          maxLength={100}
          onChanged={(text) => {
            this.process.processRemark = text;
          }}
        />
      </>
    );
  }

  protected renderBags(isTotalHidden = false): ReactNode {
    return (
      <BagCountRows
        {...this.process}
        doseCount={this.props.chinesePrescriptionUsage.count}
        rule={totalLeads}
        isTotalHidden={isTotalHidden}
        onChange={(counts) => this.change(counts)}
      />
    );
  }

  private renderRules(rules: readonly ProcessRule[]): ReactNode {
    if (this.hasFailed)
      return (
        <KivText style={TextStyles.t16NM} onClick={() => void this.loadRules()}>
          加载失败，点击重试
        </KivText>
      );
    return (
      <RuleTiles
        rules={rules}
        isChosen={({ type }) => type === this.process.usageType}
        onClick={this.changeProcessUsage}
      />
    );
  }
}

/** for one dose */
const usualBags = 3;

/**
 * The same rows beside the usage. Here each way of processing begins with its usual bags for one dose, from which the
 * total follows.
 */
export class ProcessTabRows extends ProcessRows {
  override componentDidMount(): void {
    if (!this.process.usageType) this.leaveOpen("不加工");
    super.componentDidMount();
  }

  private leaveOpen(processName: string): void {
    const nothing = { usageType: undefined, usageSubType: undefined, contactMobile: undefined };
    this.change({ isDecoction: false, processName, ...nothing, ...noBags });
  }

  protected override handleChangeProcess(isDecoction: boolean): void {
    super.handleChangeProcess(isDecoction);
    if (!isDecoction) this.change(noBags);
  }

  protected override ruleChanged({ name }: ProcessRule): void {
    this.change({ ...noBags, ...(name === "煎药" && { processBagUnitCount: usualBags }) });
  }

  protected override renderBags(): ReactNode {
    return super.renderBags(true);
  }
}

const noBags = { processBagUnitCount: undefined, totalProcessCount: undefined };
