/*
 * Builds a description of treated sites from buttons in tabs, one tab for each group in the props.
 * Each button carries a type that tells `withSite` how to join the tapped name to the earlier
 * ones. The resulting list is kept in the dialog and written to the input as one text after each
 * tap.
 */
import { View } from "@host";
import type { ReactNode } from "react";
import { Tab, Tabs } from "@/base-ui/list/tabs";
import { DividerLine } from "@/base-ui/views/dividers";
import { KivScrollView } from "@/base-ui/views/scroll-view";
import type { ChipTap } from "@/base-ui/widgets/kiv-intelligence-chip";
import { BaseMedicalRecordPage } from "@/outpatient/medical-record-page/base-medical-record-page";
import { KIVStyles } from "@/theme/kiv-styles";
import type { TreatmentSiteGroup } from "../data/execute-records";
import { _AcupuncturePointType, _BodyPositionType, position, type SiteType, withSite } from "./treatment-sites";

interface TreatmentSiteProps {
  text?: string | undefined;
  labels?: readonly TreatmentSiteGroup[] | undefined;
}

/**
 * Is compared with the name of a group, so it must match that name exactly. The matching tab gets
 * the extra buttons for positions; any other tab shows its list as acupuncture points.
 */
const bodyParts = "身体部位";

/** Asks which part of the body was treated. The first chosen site replaces the text, others are added. */
export class TreatmentSiteDialog extends BaseMedicalRecordPage<TreatmentSiteProps> {
  override pageDisplayName = "治疗部位";
  override inputValue = this.props.text ?? "";
  /**
   * Starts empty even if the props bring a text, which is why the first tap replaces that text.
   */
  private treatmentSiteArray: string[] = [];

  override handleSelectChip({ type, info }: ChipTap<string>): void {
    // A position waits for the part of the body that follows. "左侧" and then "肩部" become the single
    // entry "左侧肩部", and an acupuncture point "合谷" after it makes the input "左侧肩部，合谷". The cast
    // relies on `renderContent` giving `_createItem` nothing but values of the two enums.
    this.treatmentSiteArray = withSite(this.treatmentSiteArray, type as SiteType, info);
    this.setInputValue(this.treatmentSiteArray.join("，"));
  }

  override renderContent(): ReactNode {
    const { labels = [] } = this.props;
    return (
      <View style={KIVStyles.flex1}>
        {this.renderMedicalRecordInput()}
        <DividerLine style={KIVStyles.listHorizontalMargin} />
        {labels.length > 0 && (
          <Tabs scrollBeginDragInputBlur>
            {labels.map(({ name = "", list = [] }) => (
              <Tab key={name} title={name}>
                <KivScrollView style={KIVStyles.flex1} showsVerticalScrollIndicator={false}>
                  {name === bodyParts ? (
                    <>
                      {this.renderMedicalRecordSubTitle("方位")}
                      {this._createItem(position, _BodyPositionType.position)}
                      {this.renderMedicalRecordSubTitle("部位")}
                      {this._createItem(list, _BodyPositionType.body)}
                    </>
                  ) : (
                    this._createItem(list, _AcupuncturePointType.acupuncture)
                  )}
                </KivScrollView>
              </Tab>
            ))}
          </Tabs>
        )}
      </View>
    );
  }
}
