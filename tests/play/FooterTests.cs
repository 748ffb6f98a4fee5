/*
 * Tests the footer with its tabs and badges, and the text cut-in, in a running game. The
 * constructor logs in, synchronises the user and waits for the footer, which the tests then drive
 * by calling its click handlers directly. Badges live in a static manager, separate from the
 * footer's scene; tests merge records into it and ask what is active at a given time. Because that
 * manager is shared, it is reset both before and after a test.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol.Records;
using static Tavrin.Protocol.Definitions.Badge;

namespace Tavrin.Tests.Play;

/// <summary>The bar that leads everywhere, over a screen of its own.</summary>
public sealed class FooterTests : IDisposable
{
    /// <summary>
    /// This button exists only while the shop's menu is open, so finding it or getting null tells
    /// whether the menu is there.
    /// </summary>
    private const int ShopEntry = 600;
    private readonly RunningGame m_game = new();
    private readonly Footer m_footer;

    public FooterTests()
    {
        Routine login = m_game.App.Routines.Start(DebugAccount.LogIn());
        m_game.FramesUntil(() => login.IsOver);
        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(() => UserDataHolder.UserInfo.IsSynchronized());
        Footer.BadgeManager.Reset();
        // The scene is not ready when AddScene returns; the facade stays null until some frames
        // have run.
        Footer.AddScene();
        m_game.FramesUntil(() => Footer.GetFacade() is not null);
        m_footer = Footer.GetFacade()!;
    }

    public void Dispose()
    {
        Footer.BadgeManager.Reset();
        m_game.Dispose();
    }

    [Fact]
    public void A_tab_opens_its_menu_and_closing_it_goes_back()
    {
        int left = 0;
        m_footer.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Home) { on_back = () => left++ });
        m_game.Wait(5);
        Assert.True(m_footer.GetButtonObject(80002)!.ActiveInHierarchy);
        Assert.Null(m_footer.GetButtonObject(ShopEntry));
        m_footer.OnClickButtonTopMode((int)Footer.TopModeButtonType.Shop);
        m_game.Wait(60);
        Assert.True(m_footer.GetButtonObject(ShopEntry)!.ActiveInHierarchy);
        // Pressing the tab that is already open closes its menu.
        m_footer.OnClickButtonTopMode((int)Footer.TopModeButtonType.Shop);
        m_game.Wait(60);
        Assert.Null(m_footer.GetButtonObject(ShopEntry));
        m_footer.OnClickButtonClose();
        // The close button calls on_back within the click itself, as no frame runs in between;
        // opening and closing the shop before has not called it.
        Assert.Equal(1, left);
    }

    [Fact]
    public void A_screen_can_keep_the_player()
    {
        Action<bool>? answer = null;
        // The screen is asked before it is left. The footer hands over a callback, and nothing
        // changes until it is answered.
        m_footer.ChangeSelect(
            new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Machine) { prev_clicked_change_scene_button = ask => answer = ask }
        );
        m_footer.OnClickButtonTopMode((int)Footer.TopModeButtonType.Gasha);
        m_game.Wait(30);
        Assert.Equal(SceneID.Title, m_game.Scene.SceneID);
        // False means stay. The choice made in the footer is then taken back, and the tab of the
        // current screen is marked as selected again.
        answer!(false);
        m_game.Wait(5);
        Assert.Equal("m_obj_top_mode_select", m_footer.GetButtonObject(4)!.Name);
    }

    /// <summary>
    /// Makes a badge with a number. Zero for both times means no limit, as the second badge merged
    /// in the test of times shows: it counts at 99 as well as at 201.
    /// </summary>
    private static Badge Count(int button, int rule, long count, uint opened = 0, uint closed = 0) =>
        new()
        {
            buttonId = button,
            badgeType = TYPE_BADGE,
            ruleId = rule,
            option = [count],
            openedTime = opened,
            closedTime = closed,
        };

    [Fact]
    public void A_tab_adds_up_what_its_keys_count()
    {
        m_game.SkipLessons();
        m_game.ReadPlayer();
        // Home sums the badges of the two keys beneath it, 2 + 3, and shows 5.
        Footer
            .BadgeManager.GetInstance()
            .Merge(rule_id_list: null, [Count(10001, RULE_PRESENT_NOT_RECEIVED_COUNT, 2), Count(10002, RULE_MISSION_COMPLETE_COUNT, 3)]);
        m_footer.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Home));
        Assert.Contains(m_footer.GameObject.GetComponentsInChildren<Label>(), static label => label.Text == "5");
    }

    [Fact]
    public void Badges_follow_time_and_the_client_keeps_its_own()
    {
        var badges = Footer.BadgeManager.GetInstance();
        badges.AddLocalBadgeData(Footer.BadgeManager.CreateBalloonInfoMittion(201));
        badges.Merge(
            rule_id_list: null,
            [Count(1, RULE_MISSION_COMPLETE_COUNT, 150, 100, 200), Count(1, RULE_PRESENT_NOT_RECEIVED_COUNT, 99)]
        );
        // Both ends of the span from 100 to 200 belong to it. At 99 and 201 only the badge without
        // times is left, at 100 and 200 there are two.
        Assert.Equal([1, 2, 2, 1], new long[] { 99, 100, 200, 201 }.Select(now => badges.GetBadgeData(1, now).Count));
        Assert.True(badges.IsExist(201, RULE_SIMPLE_EVENT, 5));
        Assert.True(Footer.BadgeManager.CheckBadgeFlagActive(badges.GetBadgeData(1, RULE_MISSION_COMPLETE_COUNT, 0), out string text));
        // The count of 150 is cut to 99+ in the text, while the record keeps its number.
        Assert.Equal("99+", text);

        // With a list of rules, the received badges take the place of those with the same rule:
        // 150 becomes 3. Presents and the client's own badge stay, which makes three in the end.
        badges.Merge([RULE_MISSION_COMPLETE_COUNT], [Count(1, RULE_MISSION_COMPLETE_COUNT, 3)]);
        Assert.Equal(3, badges.GetBadgeData(1, RULE_MISSION_COMPLETE_COUNT, 0)!.option[0]);
        badges.Merge(rule_id_list: null, received: null); // refused
        Assert.Equal(3, badges.BadgeList.Count);
    }

    [Fact]
    public void The_own_stations_board_is_marked_until_it_is_read()
    {
        // The option holds the id of the newest post, which is compared with the last one read at
        // the player's own station. Such a badge has no number, so its text is empty.
        Badge newest = new()
        {
            badgeType = TYPE_BADGE,
            ruleId = UGC_MY_STATION_BBS_LAST_ID,
            option = [7],
        };
        UserDataHolder.UserInfo.Body!.myStationId = 5;
        Assert.True(Footer.BadgeManager.CheckBadgeFlagActive(newest, out string text));
        Assert.Equal("", text);
        MenuChatManager.SaveLocalDataLastUgcStationChatPostId(5, 7);
        Assert.False(Footer.BadgeManager.CheckBadgeFlagActive(newest, out _));
        // What was read is kept per station; post 7 was read at station 5, so station 6 still has
        // it as new.
        UserDataHolder.UserInfo.Body.myStationId = 6;
        Assert.True(Footer.BadgeManager.CheckBadgeFlagActive(newest, out _));
    }

    [Fact]
    public void A_cut_in_covers_the_screen_and_goes_by_itself()
    {
        List<string> heard = [];
        TextCutin.OpenScene(
            TextCutin.CutinType.TuneUp,
            13100100,
            [80100100],
            execute_customize_effect: null,
            () => heard.Add("end"),
            () => heard.Add("middle")
        );
        m_game.FramesUntil(() => heard.Count == 2);
        // The callback for the end is passed first but runs last. No tap is needed for either, nor
        // for the way back to the title.
        Assert.Equal(["middle", "end"], heard);
        m_game.FramesUntil(() => m_game.Scene.SceneID == SceneID.Title);
    }
}
