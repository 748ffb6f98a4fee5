/*
 * Buys, renews and exchanges offers in the shop, with the server refusing requests or another
 * device getting there first. Each test gives the player what he pays with where it is needed,
 * opens the shop, and counts plates or coins before and after. Ask sends a request past the open
 * dialog, as another device would, while Refuse takes a test of the path and turns down the
 * requests it is true for.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>The shop as it opens from the footer.</summary>
public sealed class ItemShopTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void The_first_shelf_sells_for_less_and_names_what_was_bought()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Give((Protocol.Definitions.Item.MONEY_COIN, 10_000));
        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Footer, prev_manager: null);
        m_game.FramesUntil(static () => SceneStock.IsActiveScene(SceneID.Shop));
        m_game.See("20% off");
        m_game.Wait(60);
        // Plates and coins are counted before the purchase, since the end of the test is measured
        // by both: fewer coins and one plate less.
        int offers = Plates().Count();
        int coins = UserDataHolder.ItemListMoney.Coin;
        MenuShopPlate cheap = Plates().Last();
        cheap.OnClickedButton();
        m_game.Wait(60);
        // After the payment each refresh comes only when it is asked for again, and the player doesn't hear of that.
        bool is_paid = false,
            is_refused = false;
        // The purchase itself passes and sets is_paid for good. From then on the toggle, shared by
        // both paths, refuses every other request: the first is turned down, the next passes, the
        // third is turned down again.
        m_game.Refuse(path =>
        {
            is_paid |= path == "shop/buyContents";
            return is_paid && path is ("item/itemList" or "shop/lineup") && (is_refused = !is_refused);
        });
        m_game.Tap("m_image_main");
        m_game.See("Now yours");
        m_game.FramesUntil(() => UserDataHolder.ItemListMoney.Coin < coins && Plates().Count() == offers - 1);
        Assert.False(ScreenSearch.IsShown(m_game.App, "That didn't work"));

        // Searches the scene anew at each enumeration, so a count taken inside a wait follows the
        // shelf as it changes.
        IEnumerable<MenuShopPlate> Plates() => m_game.Scene.GameObject.GetComponentsInChildren<MenuShopPlate>();
    }

    [Fact]
    public void What_was_sold_out_on_another_device_leaves_the_shelf_once_it_is_refused()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Give((Protocol.Definitions.Item.MONEY_COIN, 10_000));
        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Footer, prev_manager: null);
        m_game.See("20% off");
        m_game.Wait(60);
        int offers = Plates().Count();
        // The first plate and the first contents of the category with the lowest orderId must be
        // the same offer, or the purchase below would sell out another one.
        ShopCategoryData shelf = UserDataHolder.ShopLineUp.GetLineUp().MinBy(static category => category.orderId)!;
        Plates().First().OnClickedButton();
        m_game.See("Buy this?");
        // Buys the offer while the question is still open, so that the player's own purchase comes
        // second and is refused.
        m_game.Ask(
            Api.ShopBuyContents,
            new()
            {
                templateContentsId = shelf.shopContentsList[0].templateContentsId,
                category = shelf.category,
                quantity = 1,
            }
        );
        m_game.Tap("m_image_main");
        m_game.Tap("OK"); // sold out
        m_game.FramesUntil(() => Plates().Count() == offers - 1);

        IEnumerable<MenuShopPlate> Plates() => m_game.Scene.GameObject.GetComponentsInChildren<MenuShopPlate>();
    }

    [Fact]
    public void New_offers_never_cost_more_than_the_player_was_asked_for()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Give((Protocol.Definitions.Item.MONEY_COIN, 10_000));
        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Footer, prev_manager: null);
        m_game.Tap("Change the offers now");
        m_game.See("Get new offers now?");
        m_game.Ask(Api.ShopUpdateLineup, new()); // on another device
        m_game.ReadPlayer();
        // Read only after the other device has changed the offers, so that whatever that cost
        // isn't taken for the player's own loss.
        int coins = UserDataHolder.ItemListMoney.Coin;
        m_game.Tap("OK");
        m_game.See("The offers have just changed.");
        m_game.ReadPlayer();
        Assert.Equal(coins, UserDataHolder.ItemListMoney.Coin);
    }

    [Fact]
    public void Without_its_offers_the_shop_says_nothing_about_them()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Set before the shop is opened, so that even its first request for the offers fails. The
        // shop then leaves after one OK.
        m_game.Refuse(static path => path == "shop/lineup");
        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Footer, prev_manager: null);
        m_game.Tap("OK");
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.Shop));
    }

    [Fact]
    public void After_a_refusal_the_question_comes_back_when_the_message_was_read()
    {
        // POLISH is a place in the row of plates, counted from 0, so the sixth plate is pressed.
        const int MEDAL = 51202400,
            MEDALS = 308,
            POLISH = 5;
        const string QUESTION = "Choose how many you want.";
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Give((MEDAL, 100));
        MenuExchangeShopLineup.ChangeScene(manager: null, MEDALS);
        m_game.See("Polish");
        m_game.Wait(60);
        m_game.Scene.GameObject.GetComponentsInChildren<MenuShopPlate>().ElementAt(POLISH).OnClickedButton();
        m_game.See(QUESTION);
        m_game.Tap("OK");
        m_game.See("Buy this?");
        m_game.Refuse(static path => path == "exchange/exchangeContents");
        m_game.Tap("m_image_main");
        m_game.See("That didn't work");
        m_game.Wait(60);
        // The dialog is held in a variable, so that the last wait looks at the same one: closed
        // while the message stands, open again after its OK.
        SelectDialog question = DialogRoot.GetInstance!.GetComponentInChildren<SelectDialog>()!;
        Assert.False(question.FlagOpened);
        m_game.Tap("OK");
        m_game.FramesUntil(() => question.FlagOpened);
    }

    [Fact]
    public void A_finger_on_a_wrapped_part_makes_one_sound()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        MenuShopTop.ChangeScene(manager: null, MenuShopTop.ShopType.Footer, prev_manager: null);
        m_game.Tap("Parts");
        m_game.Wait(60);
        // Listening starts 60 frames after the tap on "Parts", so that the sound of that tap isn't
        // taken for the first one of the pouch.
        SoundRecording sounds = m_game.Listen();
        m_game.Touch(
            m_game
                .App.Interface.ScreenPlace(
                    (RectTransform)m_game.Scene.GameObject.GetComponentsInChildren<MenuShopPlate>().First().Transform
                )
                .Center
        );
        // The earliest cue marks the touch; Min throws if there was none, so silence fails too.
        // Exactly one cue may start less than 0.02 after it, and later ones don't count.
        double touched = sounds.Cues.Min(static cue => cue.Start);
        Assert.Equal("Menu_Shop_Press_Pouch", Assert.Single(sounds.Cues, cue => cue.Start < touched + 0.02).Name);
    }
}
