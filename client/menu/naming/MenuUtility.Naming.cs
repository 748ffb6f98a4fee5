/*
 * Lets the player rename a machine or the racer, using MenuNaming for the typing. Both ways have a
 * local Ask that opens the window and hands the confirmed name to Rename. Rename sends the
 * request; on success it updates the data held here and then reports true to on_execute, and on a
 * refusal it calls Ask again with the refused name. Cancelling reports nothing to on_execute,
 * since no cancel callback is passed on.
 */
namespace Tavrin.Client.Menu;

public static partial class MenuUtility
{
    /// <summary>
    /// Both count chars, as MenuNaming compares them with the length of the string.
    /// </summary>
    private const int MACHINE_NAME_MAX = 20,
        RACER_NAME_MAX = 10;

    /// <summary>
    /// Here the online caution is on unless switched off; in MenuNaming.OpenScene it is the other
    /// way round. Direct titles, fixed sizes and a cancel callback can't be asked for through this
    /// method.
    /// </summary>
    public static void OpenSceneNaming(
        string title,
        int limit,
        string default_name,
        Action<string>? on_execute,
        bool flag_number = false,
        bool flag_cancel = true,
        bool flag_confirm_online = true,
        string? add_limit_text = null,
        bool flag_arrow_zero_length = false
    ) =>
        MenuNaming.OpenScene(
            title,
            limit,
            default_name,
            on_execute,
            flag_number,
            flag_cancel,
            flag_confirm_online,
            add_limit_text,
            flag_arrow_zero_length
        );

    /// <summary>Renames on the server too. The builder, if one is open, shows the new name at once.</summary>
    public static void OpenSceneNamingForMachine(
        int slot_index,
        Action<bool>? on_execute,
        bool flag_finish_dialog = true,
        bool flag_cancel = true,
        Race.MachineSettingBuilder? setting_builder = null,
        string? add_limit_text = null
    )
    {
        // With no machine in the slot no window opens, and on_execute isn't called either.
        if (GetMachine(slot_index) is { } machine)
            Ask(machine.name);

        // A local function, so that Rename can open the same window again with another text while
        // machine, flags and callbacks stay the same.
        void Ask(string text) =>
            OpenSceneNaming(
                "TEXT_ID_MACHINE_NAME",
                MACHINE_NAME_MAX,
                text,
                name =>
                    Rename(
                        on_recieved => RequestUpdateMachineName(machine.machineId, name, on_recieved),
                        machine.name,
                        name,
                        "TEXT_ID_MACHINE_NAME",
                        flag_finish_dialog,
                        on_execute,
                        () =>
                        {
                            // Runs only after the server has accepted, and before on_execute,
                            // which therefore already finds the new name.
                            machine.name = name;
                            UserDataHolder.MachineList.SetDirty();
                            // The builder may have gone while the request was under way.
                            if (setting_builder.OrNull()?.GetSettingsResult() is { } setting)
                                setting.name = name;
                        },
                        Ask
                    ),
                flag_cancel: flag_cancel,
                add_limit_text: add_limit_text
            );
    }

    public static void OpenSceneNamingForRacer(
        Action<bool>? on_execute,
        bool flag_finish_dialog = true,
        bool flag_cancel = true,
        string? add_limit_text = null
    )
    {
        // Starts with an empty field if the player still has the default name.
        Ask(OwnRacerName);

        void Ask(string text) =>
            OpenSceneNaming(
                "TEXT_ID_RACER_NAME",
                RACER_NAME_MAX,
                text,
                name =>
                    Rename(
                        on_recieved => RequestUpdateUserName(name, on_recieved),
                        OwnRacerName,
                        name,
                        "TEXT_ID_RACER_NAME",
                        flag_finish_dialog,
                        on_execute,
                        () =>
                        {
                            // Unlike a machine's name, this one isn't written into the record: the
                            // record is marked dirty and synchronized, and only the cache gets the
                            // name directly.
                            UserDataHolder.UserInfo.SetDirty();
                            UserDataHolder.UserInfo.Synchronize();
                            CacheUserName(name);
                        },
                        Ask
                    ),
                flag_cancel: flag_cancel,
                add_limit_text: add_limit_text
            );
    }

    /// <summary>Who has none yet writes into an empty field.</summary>
    private static string OwnRacerName =>
        UserDataHolder.UserInfo.Body?.name is { } name && name != TextTable.GetText("TEXT_ID_DEFAULT_RACER_NAME") ? name : "";

    /// <summary>
    /// Saves only when something differs. The same name is still saved if the cache doesn't count
    /// as cached yet.
    /// </summary>
    internal static void CacheUserName(string name)
    {
        CacheDataUserName cache = CacheDataHolder.UserName;
        if (cache.UserName == name && cache.IsCached())
            return;
        cache.UserName = name;
        cache.Save();
    }

    /// <param name="ask_again">A refused name is there to be changed, not to be typed anew.</param>
    private static void Rename(
        Action<Action<bool>> request,
        string old_name,
        string name,
        string what,
        bool flag_finish_dialog,
        Action<bool>? on_execute,
        Action on_renamed,
        Action<string> ask_again
    )
    {
        // Nothing is sent, and this is the only place that reports false. Both callers' windows
        // already refuse an empty name.
        if (name.Length == 0 || SceneStock.GetActiveSceneObject() is null)
        {
            on_execute?.Invoke(false);
            return;
        }
        // An unchanged name counts as success without a request, but only with the finish dialog
        // on. With it off, the same name is sent all the same.
        if (flag_finish_dialog && name == old_name)
        {
            on_execute?.Invoke(true); // nothing to tell
            return;
        }
        // A refusal doesn't reach on_execute: the window opens again, and its answer comes back
        // through Rename, until a name is accepted or the player cancels.
        request(is_renamed =>
        {
            if (!is_renamed)
            {
                ask_again(name);
                return;
            }
            // The message doesn't hold up the rest: on_renamed and on_execute follow at once,
            // without waiting for its OK.
            if (flag_finish_dialog)
                InstantiateMessageBoxOk(TextTable.GetText("TEXT_ID_FINISH_CHANGE_NAME", TextTable.GetText(what)));
            on_renamed();
            on_execute?.Invoke(true);
        });
    }
}
