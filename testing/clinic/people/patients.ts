/** Chooses a patient for the sheet on the screen, or another one in his place. */
export const patientChosen = "患者 → 更换患者? → 选择患者: 139 → row *";

/** Enters somebody as new who may have a file already. */
export const patientEntered = "患者 → 选择患者: 李婉清|季小舟 → 新建患者 → 手机号: 13900000002 → 保存";
