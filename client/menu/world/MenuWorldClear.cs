using Tavrin.Protocol.Definitions;

namespace Tavrin.Client.Menu;

/// <summary>A whole map has been cleared, or has nothing left to win: shown once, then it goes.</summary>
public sealed class MenuWorldClear : Component
{
    public const string TEMPLATE_PATH = "Menu/World/MenuWorldClear";

    /// <param name="Words">None: the map is cleared.</param>
    public sealed record Arg(Action? OnFinished, RectTransform? Parent, string Words = "TEXT_ID_UI_WORLD_MAP_CLEAR");

    [SceneData]
    private Animator m_animator = null!;

    [SceneData]
    private Label m_text_words = null!;

    public static MenuWorldClear? Instantiate(Arg arg)
    {
        if (Widget.Make<MenuWorldClear>(TEMPLATE_PATH, arg.Parent.OrNull() ?? DialogRoot.GetInstance?.Transform) is not { } made)
            return null;
        made.m_text_words.Text = arg.Words;
        MissionAchievementDisplay.WaitFor(made);
        SoundUtility.PlayJingle(Jingle.Jingle_Velkr_World_Map_Clear);
        MenuUtility.WaitAnimation(made.m_animator, "MapClear", 0, () =>
        {
            arg.OnFinished.SafeInvoke();
            if (made.IsAlive()) // what comes next comes in over it
                MenuUtility.WaitAnimation(made.m_animator, "Over", 0, () => Destroy(made.OrNull()?.GameObject), flag_start: true);
        });
        return made;
    }

    /// <summary>What the board has yet to tell; 0 = nothing.</summary>
    internal static void Remember(int cleared_map)
    {
        if (LocalData.GetInstance()?.ClearedWorldMap != cleared_map)
            LocalData.Change(settings => settings.ClearedWorldMap = cleared_map);
    }

    /// <summary>For a player who closed the game before the board could tell.</summary>
    internal static void Tell(int cleared_map, Action on_read)
    {
        if (cleared_map < World.MAIN_STORY_FIRST_MAP || Instantiate(new Arg(NameWhatOpens, Parent: null)) is null)
            NameWhatOpens();

        void NameWhatOpens()
        {
            if (WhatOpens(cleared_map, cleared_map - 1) is not { } message || MenuUtility.InstantiateMessageBoxOk(message, Seen) is null)
                Seen();
        }

        void Seen()
        {
            Remember(0);
            on_read();
        }
    }

    /// <summary>Null when no key of the menus has waited for it.</summary>
    internal static string? WhatOpens(int cleared_map, int highest_before) =>
        MenuTutorialManager.GetUnlockButtonList(cleared_map, highest_before) is { Count: > 0 } buttons
            ? string.Join(
                "\n",
                buttons
                    .Where(static row => !string.IsNullOrEmpty(row.openedTextId))
                    .Select(static row => TextTable.GetText(row.openedTextId))
                    .Prepend(TextTable.GetText("TEXT_ID_UNLOCK_BUTTON"))
            )
            : null;
}
