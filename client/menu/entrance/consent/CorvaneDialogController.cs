using Tavrin.Client.Menu;

namespace Tavrin.Client.Corvane;

/// <summary>The consent dialog from its opening to the tap that ends it. Without a dialog the choices stay as they are.</summary>
public sealed class CorvaneDialogController
{
    private SelectDialog? m_dialog;
    private CorvaneDialogParts? m_dialog_parts;
    private CorvaneCore? m_core_module;

    public bool IsEnd { get; private set; } = true;

    /// <summary>Who is asked for the first time can allow all, none, or what is ticked; later there is only one way to save.</summary>
    public void Setup(CorvaneCore core, bool is_new_register)
    {
        if (CorvaneDialogParts.Instantiate() is not { } parts)
            return;
        parts.Setup(core, is_new_register ? Update : null, is_new_register ? TextTable.GetText("TEXT_ID_CORVANE_SELECT_CONSENT") : "");
        SelectDialog? dialog = is_new_register
            ? MenuUtility.InstantiateSelectDialog(
                "TEXT_ID_CORVANE_TITLE",
                "TEXT_ID_CORVANE_CONSENT_ALL",
                () => Choose(true),
                "TEXT_ID_CORVANE_REJECT_ALL",
                () => Choose(false),
                flag_button_auto_close: false
            )
            : MenuUtility.InstantiateSelectDialog(
                "TEXT_ID_CORVANE_TITLE",
                "TEXT_ID_CORVANE_UPDATE_CONSENT",
                Update,
                text_sub: "",
                on_sub: null,
                flag_button_auto_close: false
            );
        if (dialog is null)
        {
            EngineObject.Destroy(parts.GameObject);
            return;
        }
        dialog.AddPartsObj(parts);
        if (!is_new_register)
        {
            dialog.AddPartsObj(TextLayout.Instantiate(new TextLayout.Arg("TEXT_ID_CORVANE_PRECAUTIONS", flag_center: true)));
            if (dialog.GetButtonObject(Definitions.Button.FUNC_YES)?.GetComponentInChildren<ButtonEx>(true) is { } save)
                save.IsClickOnEscape = false; // who goes back agrees to nothing
        }
        m_dialog = dialog;
        m_dialog_parts = parts;
        m_core_module = core;
        IsEnd = false;
    }

    /// <summary>The back key leaves known choices as the service has them.</summary>
    public void CheckBack()
    {
        if (IsEnd || m_core_module is not { IsNewRegister: false } core || !m_dialog.IsAlive() || !m_dialog.FlagOpened)
            return;
        if (!App.Current.Input.TakeBack())
            return;
        SoundUtility.PlayMenuSE_TAPCANCEL();
        core.IsRequiredOpen = false;
        Update();
    }

    private void Choose(bool value)
    {
        m_core_module?.SetAllConsentValue(value);
        Update();
    }

    private void Update()
    {
        if (IsEnd)
            return;
        m_dialog_parts.OrNull()?.Rest();
        m_dialog.OrNull()?.Close();
        IsEnd = true;
    }
}
