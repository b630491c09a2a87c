/** The folder of each area's uploads. Callers prefix it with the clinic's id and "/". */
export enum OssUpdateModules {
  CHRONIC_CARE = "chronic-care",
  /** portraits, practising certificates */
  DOCTOR = "doctor",
  CALL_NUMBER = "call-number",
  SELF_SERVICE = "self-service",
  EXAMINATION = "examination",
  MEDICAL_RECORD = "medical-record",
  PRESCRIPTION_SIGN = "prescription-sign",
  CHARGE_NOTIFICATION = "charge-notification",
  EXECUTE_RECORD = "execute-record",
  MARKETING = "marketing",
  /** the clinic's own pictures, such as its logo */
  BASIC = "basic",
  LICENSE = "license",
  WEAPP = "weapp",
  CRM = "crm",
  IM = "im",
  /** sent by patients */
  WEAPP_2C = "weapp-2c",
}
