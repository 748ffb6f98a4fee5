/*
 * Plays the way from the title screen into the game, and what happens after a lost request, a
 * maintenance, a closed server or a refused account. A test steers RunningGame by touches, taps
 * and waits, then checks which scene or text has come up. Touch presses a fixed point, while Tap
 * takes a label or an object's name. BeAnother swaps the stored account, so that the next touch
 * meets the server as somebody else. The faults set on WebRequest are static and have to be
 * cleared after a test.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;

namespace Tavrin.Tests.Play;

/// <summary>A known player's way in.</summary>
public sealed class TitleTests : IDisposable
{
    private const string CONSENT = "Save my choice";

    private readonly RunningGame m_game = new();

    public void Dispose()
    {
        // Faults is static and would go on refusing requests in later tests; m_game belongs to the
        // instance, which xUnit makes anew for each case.
        WebRequest.Faults = null;
        m_game.Dispose();
    }

    /// <summary>One list serves the title, the consent service and the login, unless the player thinks about the consent for long.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void The_title_works_after_a_lost_address_list(int which)
    {
        const int LONG = 31 * 60;
        m_game.LogInWithMachine();
        int asked = 0;
        // Only addresses ending in urlJson are counted, as the second operand isn't evaluated for
        // others. With which = 2 the first list arrives and the second request is refused.
        WebRequest.Faults = address =>
            address.EndsWith("urlJson", StringComparison.Ordinal) && ++asked == which ? WebFault.Refused : WebFault.None;
        m_game.Wait(LONG);
        Touch();
        if (which == 2)
        {
            // The long wait at the consent makes the list be asked for again, and this second
            // request is the one refused.
            m_game.Wait(LONG);
            m_game.Tap(CONSENT);
        }
        m_game.Tap("OK");
        m_game.Wait(120);
        Assert.True(SceneStock.IsActiveScene(SceneID.Title));
        Touch();
        // In case 2 the consent was already given before the fault, so it isn't asked for again.
        if (which == 1)
            m_game.Tap(CONSENT);
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.EntranceScene), 3000);
        m_game.Wait(120);
        // Case 1 makes two requests, the refused one and its repeat; case 2 makes three, as a good
        // one came before.
        Assert.Equal(which + 1, asked);
    }

    [Fact]
    public void A_tap_ends_the_notice_already_in_its_first_frame()
    {
        m_game.Scene.ChangeScene(SceneID.Attention);
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Attention));
        Touch();
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.Attention), 60); // by itself it ends after 120
    }

    [Fact]
    public void A_player_whom_the_server_does_not_know_may_start_anew()
    {
        m_game.LogInWithMachine();
        BeAnother();
        m_game.Wait(120);
        Touch();
        m_game.Tap(CONSENT);
        m_game.See("moved to another PC");
        m_game.Tap("OK");
        m_game.Wait(120);
        Touch();
        m_game.See("Terms"); // as for everybody who is new
    }

    /// <summary>The news of a maintenance stay until the player has read them.</summary>
    [Theory]
    [InlineData("Try again")]
    [InlineData("Read the news", "Close")]
    public void Who_tries_again_after_a_maintenance_need_not_touch_the_title(params string[] keys)
    {
        m_game.LogInWithMachine();
        m_game.Wait(120);
        Touch();
        m_game.Tap(CONSENT);
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.EntranceScene), 3000);
        HTTPQueue.Flow.ShowMaintenance("until nine", HTTPURLGetter.OnMaintenanceDialogType.MaintenanceDialog);
        foreach (string key in keys)
        {
            m_game.Wait(120);
            m_game.Tap(key);
        }
        // No Touch follows the dialog, so a way that led through the title again would never get
        // here.
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.Race), 6000); // the first one, of every new player
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_closed_server_names_only_what_there_is(bool has_racer)
    {
        if (has_racer)
        {
            m_game.LogInWithMachine();
            m_game.Ask(Api.UserUpdateUserName, new() { name = "Milo" });
        }
        NetworkServiceError.Execute(static () => { });
        m_game.See("This server doesn't take players");
        // Lines that must be absent are worth checking only once the dialog has had time to fill.
        m_game.Wait(30);
        foreach (string line in (string[])["What you have stays yours, Milo:", "Star coins", "Racer ID"])
            Assert.Equal(has_racer, ScreenSearch.IsShown(m_game.App, line));
    }

    [Fact]
    public void A_refused_account_leads_back_to_the_title_and_the_next_touch_makes_it()
    {
        bool is_refused = false;
        // The assignment in the condition refuses just the first user/create: it sets is_refused,
        // and from then on the middle operand is false.
        m_game.Refuse(path => path == "user/create" && !is_refused && (is_refused = true));
        m_game.Wait(120);
        Touch();
        m_game.Tap("m_image_main"); // the terms
        m_game.Tap("m_image_main"); // the notice
        m_game.Tap(CONSENT);
        m_game.Tap("OK");
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.RacerCreateWindow));
        m_game.Wait(120);
        Touch();
        m_game.Tap(CONSENT);
        m_game.See("Close"); // the notice of a new player
        Assert.True(is_refused);
    }

    [Fact]
    public void A_linked_racer_moves_to_another_PC_and_takes_the_place_of_who_was_there()
    {
        const string NAME = "milo",
            PASSPHRASE = "moving house";
        m_game.LogInWithMachine();
        m_game.Ask(Api.UserUpdateUserName, new() { name = "Milo" });
        m_game.Ask(Api.AuthGoogleSave, new() { authCode = SignInCode.Of(NAME, PASSPHRASE).ToString() });
        // Noted before BeAnother overwrites the record, to be compared after the move.
        long racer = AccountRecord.Load().ContactID;
        BeAnother();
        m_game.Wait(120);
        m_game.Tap("Transfer");
        m_game.Tap("Go on");
        m_game.Tap("Name and passphrase");
        m_game.FramesUntil(static () => Fields.Length == 2);
        (Fields[0].Text, Fields[1].Text) = (NAME, PASSPHRASE);
        bool is_lost = false;
        // Loses one request, whatever its address: at first is_lost is false, gets set, and the
        // negation yields false, so Refused; later requests stop at the first operand with None.
        WebRequest.Faults = _ => is_lost || !(is_lost = true) ? WebFault.None : WebFault.Refused;
        m_game.Tap("OK");
        m_game.Tap("Try again");
        m_game.See("Milo");
        m_game.Scene.GetComponentInChildren<TakeoverLast>()!.OnOk();
        m_game.Tap(CONSENT);
        m_game.See("Transfer complete");
        Assert.Equal(racer, AccountRecord.Load().ContactID);
        m_game.Tap("m_image_main");
        Touch();
        m_game.FramesUntil(static () => SceneStock.Contains(SceneID.EntranceScene), 3000);
    }

    /// <summary>As after a new start of the game on a PC with another racer.</summary>
    private static void BeAnother()
    {
        AccountRecord.Save(
            new AccountRecord
            {
                ID = 4_000_000,
                Password = "from another server",
                ContactID = 1,
            }
        );
        // Has to follow the save, since it loads the record for HTTPQueue.
        AccountRecord.LoadAndSetToHTTPQueueAsync();
    }

    private static InputField[] Fields => [.. DialogRoot.GetInstance!.GetComponentsInChildren<InputField>()];

    private void Touch()
    {
        m_game.App.Input.Touch(0, new System.Numerics.Vector2(450, 350), TouchPhase.Began);
        // Lets the game see the press before it ends.
        m_game.Wait(1);
        m_game.App.Input.Touch(0, new System.Numerics.Vector2(450, 350), TouchPhase.Ended);
    }
}
