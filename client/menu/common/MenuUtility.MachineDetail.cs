/*
 * Opens a dialog around MenuStatusMain, the status panel of one machine. The public methods differ
 * in the title, buttons and panel settings that they prepare; they all end in DetailDialog, which
 * hooks up the closing callback, creates the dialog and adds message, spacer and panel in that
 * order. A null result means that no dialog was opened, and on_finished isn't called from here in
 * that case.
 */
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

// A machine's status panel in a dialog.
public static partial class MenuUtility
{
    /// <param name="pit_list">Callers give it; the panel finds the slots itself.</param>
    public static SelectDialog? InstantiateMachineDetail(
        MachineSetting? setting,
        List<int>? pit_list,
        bool flag_use_instance_id,
        Action? on_finished,
        RectTransform? parent = null,
        MenuStatusMain.SceneType status_scene_type = MenuStatusMain.SceneType.MachineDetail,
        string title = "",
        string main_button_text = "TEXT_ID_OK",
        Action? on_main_button = null,
        string sub_button_text = "TEXT_ID_CANCEL",
        Action? on_sub_button = null,
        string message = ""
    )
    {
        if (setting is null)
            return null;
        // Without a title the machine's name is used, which DetailDialog later recognises. The
        // second button gets its text only when it has an action; otherwise its text is empty,
        // whatever sub_button_text says.
        var arg = new SelectDialog.Arg(
            title.Length > 0 ? title : setting.name,
            main_button_text,
            on_sub_button is null ? "" : sub_button_text,
            parent: parent,
            flag_button_auto_close: true
        );
        // Listeners belong on the arg before DetailDialog hands it to SelectDialog.Instantiate.
        if (on_main_button is not null)
            arg.OnMainButton.AddListener(on_main_button);
        if (on_sub_button is not null)
            arg.OnSubButton.AddListener(on_sub_button);
        return DetailDialog(
            arg,
            on_finished,
            message,
            new MenuStatusMain.Arg(status_scene_type, setting) { IsHideStyleInfoOfParts = true }
        );
    }

    /// <summary>
    /// Leaves title and second action at their defaults, so the dialog bears the machine's name and
    /// the second button's text is empty.
    /// </summary>
    public static SelectDialog? InstantiateRaceMachineDetail(MachineSetting? setting, Action? on_finished, RectTransform? parent = null) =>
        InstantiateMachineDetail(
            setting,
            pit_list: null,
            flag_use_instance_id: false,
            on_finished,
            parent,
            MenuStatusMain.SceneType.RaceMachine
        );

    /// <summary>A stored rival's parameters come from the server: nobody knows the slots of its parts.</summary>
    public static SelectDialog? InstantiateRaceMachineDetailPvpRival(MenuPvpRivalManager.RivalDetailInfo info, Action? on_finished)
    {
        // CreateMachineSetting gives null only for a null machine, so the info must carry one.
        MachineSetting setting = CreateMachineSetting(info.machine)!;
        return InstantiateMachineDetail(
            new MenuStatusMain.Arg(MenuStatusMain.SceneType.PvpRivalDetail, setting)
            {
                IsHideStyleInfoOfParts = true,
                UserType = MenuStatusMain.UserType.Other,
                PvpRivalBasicParamList = MenuStatusMain.GetPvpRivalBasicParamList(info),
            },
            on_finished
        );
    }

    /// <summary>For a machine whose numbers the caller knows better, or that is compared with another.</summary>
    public static SelectDialog? InstantiateMachineDetail(MenuStatusMain.Arg panel, Action? on_finished) =>
        DetailDialog(
            new SelectDialog.Arg(panel.MachineSetting?.name ?? "", "TEXT_ID_OK", sub_button_text: "", flag_button_auto_close: true),
            on_finished,
            message: "",
            panel
        );

    private static SelectDialog? DetailDialog(SelectDialog.Arg arg, Action? on_finished, string message, MenuStatusMain.Arg panel)
    {
        // Bound to the closing of the dialog, not to a button, so it is separate from the main and
        // sub actions.
        if (on_finished is not null)
            arg.OnClosed.AddListener(on_finished);
        if (SelectDialog.Instantiate(arg) is not { } dialog)
            return null;
        if (message.Length > 0)
            AddMessage(dialog, message);
        // Tells the panel whether the title already names the machine, and must be set before the
        // panel is instantiated below. A title left empty by the caller has become the name, so
        // this is true and no spacer is added; a title of its own gives false and a large spacer.
        // A panel without a machine has the title "" against null, which is false too.
        panel.IsMachineNamed = arg.Title == panel.MachineSetting?.name;
        if (!panel.IsMachineNamed)
            dialog.AddPartsObj(InstantiateSpacer(Spacer.SpacerType.Large));
        dialog.AddPartsObj(MenuStatusMain.Instantiate(panel));
        return dialog;
    }
}
