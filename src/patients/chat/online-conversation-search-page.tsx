/*
 * Searches by name for patients with whom a chat can be opened. The search page hands its list
 * component to the base class through a ref; each search stores the key there and restarts the
 * paged list, whose query reads the key back.
 */
import type { ReactNode, Ref } from "react";
import { BaseComponent } from "@/base-ui/base-component";
import { ListSearchPage } from "@/base-ui/list/list-search-page";
import { PagedListView } from "@/base-ui/list/paged-list-view";
import { type ListPage, PagedList } from "@/bloc/paged-list";
import type { Patient } from "@/data/patient/patient";
import { PatientInfoMethod } from "@/data/patient/patient-info-method";
import { openPatientChat } from "@/views/patient/open-patient-chat";
import { PatientListItemView } from "@/views/patient/patient-list-item";
import { CrmAgent } from "../data/crm-agent";

/** Finds the patients who can be written to. */
export class OnlineConversationSearchPage extends ListSearchPage<FoundPatients> {
  protected override readonly placeholder = "搜索患者姓名";

  override pageName(): string {
    return "在线沟通";
  }

  protected override renderList(list: Ref<FoundPatients>): ReactNode {
    return <FoundPatients ref={list} />;
  }
}

class FoundPatients extends BaseComponent {
  private key = "";
  private readonly patients = new PagedList<Patient>(
    () => this.query(),
    () => this.requestRender(),
  );

  /**
   * The key has to be stored before the restart, as the query takes no argument and reads the
   * field.
   */
  search(key: string): void {
    this.key = key;
    void this.patients.restart();
  }

  private async query(): Promise<ListPage<Patient>> {
    // An empty key asks nothing of the service and gives no rows; a missing reply ends the same
    // way.
    const { rows = [] } = (this.key && (await CrmAgent.getOnlineChatPatientsBasic(this.key))) || {};
    // Rows without a patient add nothing to the flattened list, so every row drawn has one.
    return { rows: rows.flatMap(({ patient }) => patient ?? []), totalCount: rows.length };
  }

  override render(): ReactNode {
    // The text for an empty result waits for a key, so that nobody is told of a failed search
    // before searching.
    return (
      <PagedListView
        list={this.patients}
        renderRow={(patient) => (
          <PatientListItemView
            patient={patient}
            patientHeadImgUrl={patient.wxHeadImgUrl}
            description={PatientInfoMethod.encryptThePhoneNumber(patient.mobile)}
            onClick={() => void openPatientChat(patient.id!)}
          />
        )}
        keyOf={({ id }) => id!}
        emptyText={this.key ? "未找到已绑定微信的患者" : undefined}
        showsEnd
      />
    );
  }
}
