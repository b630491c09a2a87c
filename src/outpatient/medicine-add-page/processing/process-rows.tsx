/*
 * Lets the doctor switch on processing by the pharmacy and choose its way, kind, bags, phone
 * number and remark. All rows write into the one process object of the props, so there is no
 * callback for changes and whoever owns that object reads the result from it. The rules come from
 * what ChargeAgent already holds or, failing that, from a request that can be repeated after an
 * error. A clinic with an empty list of rules gets one default rule, which is taken without a tap.
 * checkProcess is the test that a caller can run before it accepts the result.
 */
import type { ReactNode } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { KivSwitch } from "@/base-ui/buttons/kiv-switch";
import { ListSettingEditItem } from "@/base-ui/settings/list-setting-edit-item";
import { ListSettingItem } from "@/base-ui/settings/list-setting-item";
import { Toast } from "@/base-ui/toast/toast";
import { KivText } from "@/base-ui/views/kiv-text";
import { ChargeAgent } from "@/charge/data/charge-agent";
import type { ProcessRule } from "@/charge/data/charge-settings";
import { totalBags } from "@/charge/data/process-rules";
import { bagsToBeginWith } from "@/outpatient/data/medicine/decoction-bags";
import type {
  ChinesePrescriptionProcessingInfoRsp,
  ChinesePrescriptionUsage,
} from "@/outpatient/data/prescription/prescription-forms";
import { TextStyles } from "@/theme/text-styles";
import { BagCountRows } from "@/views/processing/bag-count-rows";
import { RuleTiles } from "@/views/processing/rule-tiles";

export interface ProcessOptions {
  chinesePrescriptionUsage: ChinesePrescriptionUsage;
  /** changed in place */
  process: ChinesePrescriptionProcessingInfoRsp;
}

/** For clinics that don't tell their ways to process herbs apart. */
const defaultCanProcess: ProcessRule = { name: "加工", type: 999 };

/** for one dose of a decoction whose usage doesn't tell */
const usualBags = 3;

/** Tells whoever leaves open how the herbs are processed. */
export function checkProcess({ isDecoction, usageType }: ChinesePrescriptionProcessingInfoRsp): boolean {
  // Herbs that aren't processed need no way, so they pass. A usageType of 0 would count as not
  // chosen.
  if (!isDecoction || usageType) return true;
  void Toast.show("请选择加工方式", { warning: true });
  return false;
}

/** Whether the pharmacy processes the herbs, and how. */
export class ProcessRows extends BaseComponent<ProcessOptions> {
  /**
   * Object.assign returns its target, so this is the props' object itself, completed with the bags
   * to begin with. It must be set before _contactMobile, which reads from it.
   */
  private readonly process = Object.assign(
    this.props.process,
    bagsToBeginWith(this.props.process, this.props.chinesePrescriptionUsage),
  );
  /** comes back when the processing that was switched off is wanted after all */
  private readonly _contactMobile = this.process.contactMobile;
  /** absent while the service is asked */
  private processRules = ChargeAgent.getProcessRulesSync();
  /**
   * Tells a failed request from one that is still running, as processRules is undefined in both
   * cases.
   */
  private hasFailed = false;

  override componentDidMount(): void {
    super.componentDidMount();
    // A request takes the default rule itself when it is done; rules that are at hand need that
    // step here.
    if (!this.processRules) void this.loadRules();
    else this.takeDefaultRule();
  }

  private readonly loadRules = async (): Promise<void> => {
    // Cleared before the request, so that a retry takes the error text away at once.
    this.hasFailed = false;
    this.requestRender();
    try {
      this.processRules = await ChargeAgent.getProcessRules();
      this.takeDefaultRule();
    } catch {
      this.hasFailed = true;
    }
    // Reached after success and after failure, to show either the tiles or the text for a retry.
    this.requestRender();
  };

  /** Where the clinic has no rules there is nothing to choose. */
  private takeDefaultRule(): void {
    const { isDecoction, usageType } = this.process;
    // Only a loaded, empty list counts. While the rules are undefined the comparison with 0 fails,
    // and nothing is chosen too early.
    if (isDecoction && !usageType && this.processRules?.length === 0) this.changeProcessUsage(defaultCanProcess);
  }

  private change(change: { [field in keyof ChinesePrescriptionProcessingInfoRsp]?: unknown }): void {
    Object.assign(this.process, change);
    this.requestRender();
  }

  private readonly handleChangeProcess = (isDecoction: boolean): void => {
    // Switching off clears the way, the kind and the phone number, but leaves bags and remark.
    // Switching on sets the flag alone, so a clinic with rules has no way chosen until a tile is
    // tapped.
    if (!isDecoction)
      this.change({ isDecoction, usageType: undefined, usageSubType: undefined, processName: "", contactMobile: "" });
    else this.change({ isDecoction });
    // Does nothing after switching off, because isDecoction is false by then.
    this.takeDefaultRule();
  };

  /** Takes the rule's first kind along. A second tap leaves the kind that was chosen. */
  private readonly changeProcessUsage = ({ type, name, children: [first] = [] }: ProcessRule): void => {
    // a first kind that bears the rule's name has no tile of its own: the rule's is the way back to it
    if (type === this.process.usageType && this.process.isDecoction && first?.name !== name) return;
    // A number that is typed now wins. The remembered one fills in after switching off has emptied
    // the field.
    const contactMobile = this.process.contactMobile || this._contactMobile;
    // A rule without children stands for itself: the default rule gives usageType 999, no
    // usageSubType and the name 加工.
    const kind = { usageType: type, usageSubType: first?.subType, processName: first?.name ?? name };
    this.change({ isDecoction: true, contactMobile, ...kind });
    // Bags are proposed for 煎药 alone, and a count that is already there is kept.
    if (name !== "煎药" || this.process.processBagUnitCount) return;
    const { count } = this.props.chinesePrescriptionUsage;
    // Without doses (undefined or 0) there is nothing to multiply, and the count is passed on as
    // it is instead of a total.
    this.change({ processBagUnitCount: usualBags, totalProcessCount: count && totalBags(usualBags, count) });
  };

  private readonly changeProcessUsageSub = ({ subType, name }: ProcessRule): void =>
    this.change({ usageSubType: subType, processName: name });

  override render(): ReactNode {
    const { isDecoction } = this.process;
    return (
      <>
        <ListSettingItem
          title="由药房加工"
          bottomLine
          endIcon={() => <KivSwitch checked={!!isDecoction} onChange={this.handleChangeProcess} />}
        />
        {isDecoction && this.renderProcessing()}
      </>
    );
  }

  private renderProcessing(): ReactNode {
    const { usageType, usageSubType, contactMobile, processRemark } = this.process;
    // An empty list shows the default rule, while undefined, during loading or after an error,
    // shows no tiles.
    const rules = this.processRules?.length === 0 ? [defaultCanProcess] : (this.processRules ?? []);
    const { name, children = [] } = rules.find(({ type }) => type === usageType) ?? {};
    // A kind with the rule's own name is left out, since the tile of the rule already chooses it.
    // If no other kind remains, the whole row disappears.
    const processSubRules = children.filter((rule) => rule.name !== name);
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
        <BagCountRows
          {...this.process}
          doseCount={this.props.chinesePrescriptionUsage.count}
          onChange={(counts) => this.change(counts)}
        />
        <ListSettingEditItem
          title="联系电话"
          content={contactMobile}
          contentHint="取药时联系"
          keyboardType="phone-pad"
          maxLength={20}
          bottomLine
          onChanged={(text) => {
            // Written straight into the shared object without a render, unlike the changes that go
            // through change().
            this.process.contactMobile = text;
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

  private renderRules(rules: readonly ProcessRule[]): ReactNode {
    // Stands in place of the tiles, so that no way can be chosen before the rules are there.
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
