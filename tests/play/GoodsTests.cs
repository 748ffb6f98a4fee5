/*
 * Plays through the exchange, gifts, rewards, recycling and storages the way a player does, by
 * tapping what is on the screen. A test logs in, skips the lessons, prepares goods with Give or
 * OnServer, opens a screen and then uses Tap and See. Ask and OnServer also stand for another
 * device: they change the account behind the open screen, which goes on showing the old state
 * until a request of its own is refused. Results are checked on the screen, in UserDataHolder or
 * on the server.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Game.Driving;
using Tavrin.Protocol;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Master;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Item = Tavrin.Protocol.Definitions.Item;

namespace Tavrin.Tests.Play;

/// <summary>What a player is given, and what it can be changed into.</summary>
public sealed class GoodsTests : IDisposable
{
    /// <summary>
    /// SEASON_MEDAL is the item that is spent, SEASON_MEDALS the line-up of offers that is opened
    /// for it.
    /// </summary>
    private const int SEASON_MEDAL = 51202400,
        SEASON_MEDALS = 308,
        FAIR_TOKEN = 51200200,
        MOTOR = 13100600,
        WRAPPED_MOTOR_WITH_SKILL = 23100900,
        TWO_RINGS = 25300100;

    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// The medals are given before the line-up opens, so that it starts with the right amount.
    /// </summary>
    private void LookAtOffersForMedals(int medals)
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Give((SEASON_MEDAL, medals));
        MenuExchangeShopLineup.ChangeScene(manager: null, SEASON_MEDALS);
    }

    [Fact]
    public void An_offer_of_the_exchange_is_gone_when_it_is_used_up()
    {
        LookAtOffersForMedals(50);
        m_game.Tap("Gold ticket"); // one for 45
        m_game.See("Buy this?");
        m_game.Tap("m_image_main");
        m_game.See("Now yours");
        // 50 medals less 45 leave 5. The item list may follow some frames after the message, so
        // the test waits for it.
        m_game.FramesUntil(static () => UserDataHolder.ItemList.GetItemQuantity(SEASON_MEDAL) == 5);
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "Gold ticket"));
        m_game.Tap("Advanced material"); // 60
        m_game.Tap("m_image_main");
        m_game.Tap("OK"); // not enough
        // The refused purchase of 60 has taken nothing.
        Assert.Equal(5, UserDataHolder.ItemList.GetItemQuantity(SEASON_MEDAL));
    }

    /// <summary>The game said that it can't be had any more, and went on showing one.</summary>
    [Fact]
    public void An_offer_of_the_exchange_that_was_used_up_on_another_device_is_gone_once_it_is_refused_and_back_with_the_next_stock()
    {
        const int GOLD_TICKET = 200030;
        LookAtOffersForMedals(100);
        m_game.See("Gold ticket");
        // Buys the only ticket past the open screen. The offer is still shown there, which lets
        // the next taps run into the refusal.
        m_game.Ask(Api.ExchangeExchangeContents, new() { contentsId = GOLD_TICKET, quantity = 1 });
        m_game.Tap("Gold ticket");
        m_game.Tap("m_image_main");
        m_game.Tap("OK"); // not any more often
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "Gold ticket"));
        // The screen stays open while the week goes by, so the offer has to return without a new
        // visit.
        m_game.Time.Skip(TimeSpan.FromDays(7));
        m_game.See("Gold ticket");
    }

    [Fact]
    public void How_many_comes_again_with_what_another_device_has_left()
    {
        const int DRAW_TICKET = 200029;
        LookAtOffersForMedals(100);
        m_game.Tap("Draw ticket"); // five of them
        // Max chooses five while all five are left. The other device then takes three before the
        // purchase is confirmed, so the request for five must fail.
        m_game.Tap("Max");
        m_game.Tap("OK");
        m_game.See("Buy this?");
        m_game.Ask(Api.ExchangeExchangeContents, new() { contentsId = DRAW_TICKET, quantity = 3 });
        m_game.Tap("m_image_main");
        m_game.Tap("OK"); // not that often
        // After the refusal Max has to go by the two that remain. If it still chose five, the
        // second purchase would be refused like the first.
        m_game.Tap("Max");
        m_game.Tap("OK");
        m_game.Tap("m_image_main");
        m_game.See("Now yours");
    }

    [Fact]
    public void Who_has_spent_the_last_token_of_the_fair_comes_back_to_the_other_categories()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Exactly what the draw ticket costs, so the purchase leaves none and the category has
        // nothing left to spend.
        m_game.Give((FAIR_TOKEN, 40));
        MenuExchangeShopTop.ChangeScene(null);
        m_game.Tap("Fair");
        m_game.Tap("m_creative_image");
        m_game.Tap("Draw ticket");
        m_game.Tap("m_image_main");
        m_game.FramesUntil(static () => UserDataHolder.ItemList.GetItemQuantity(FAIR_TOKEN) == 0);
        m_game.Tap("m_obj_back_mode_button_back");
        m_game.Come(SceneID.ExchangeShopTop);
        // Opening another category proves that the top screen still works after the way back,
        // though the fair's token is used up.
        m_game.Tap("m_creative_image");
        m_game.Come(SceneID.ExchangeShopLineup);
    }

    [Fact]
    public void Gifts_are_taken_one_by_one_or_all_at_once()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Two gifts of the same item are sent on purpose, so that taking all has something to add
        // up.
        m_game.OnServer(static request =>
        {
            foreach (
                (int item, int count) in ((int, int)[])
                    [(Item.MACHINE_BATTERY_ITEM_ID, 4), (Item.MACHINE_BATTERY_ITEM_ID, 7), (Item.MONEY_COIN, 20), (Item.MONEY_COIN, 3)]
            )
                request.Presents.Send(
                    "Found",
                    [
                        new()
                        {
                            itemId = item,
                            quantity = count,
                            rarity = 1,
                        },
                    ]
                );
        });
        int waiting = 0;
        // Counted on the server instead of assumed to be four, since other gifts may be waiting
        // already.
        m_game.OnServer(request => waiting = request.Presents.Waiting.Count());
        MenuPresentTop.ChangeScene();
        m_game.Tap("Take");
        m_game.Tap("OK");
        m_game.OnServer(request => Assert.Equal(waiting - 1, request.Presents.Waiting.Count()));
        m_game.Tap("Take all");
        // 4 + 7 batteries are shown as one sum. This also needs the single take before to have
        // left both of those gifts alone.
        m_game.See("x11");
        m_game.Tap("OK");
        m_game.OnServer(static request => Assert.Empty(request.Presents.Waiting));
    }

    /// <summary>The game said that they don't fit into the garage, or that their time was over, and went on showing them.</summary>
    [Theory, InlineData("Take"), InlineData("Take all")]
    public void Gifts_that_were_taken_on_another_device_leave_the_list(string key)
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request => request.Presents.Send("Found", [new() { itemId = Item.MONEY_COIN, quantity = 1 }]));
        MenuPresentTop.ChangeScene();
        m_game.See("Found");
        m_game.OnServer(static request =>
        {
            // Marks the gifts as taken without telling the client. ToList makes a copy first,
            // because saving changes what Waiting goes through.
            foreach (PresentDocument present in request.Presents.Waiting.ToList())
            {
                present.TakenAt = request.Now;
                request.Store.Save(present);
            }
        });
        // Both keys must end in the same way: a message, then the empty list.
        m_game.Tap(key);
        m_game.See("There is nothing left to take here.");
        m_game.Tap("OK");
        m_game.See("No gifts right now.");
        m_game.Tap("Race for more"); // the empty list lay over it
        m_game.Come(SceneID.WorldSelectMap);
    }

    [Fact]
    public void Further_gifts_come_while_the_first_ones_are_taken_and_a_log_that_cannot_be_read_leaves_them_there()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request =>
        {
            // Newer gifts are listed first, so the one sent first is too far down to be in sight
            // among 32.
            for (int gift = 0; gift < 32; gift++)
                request.Presents.Send(gift == 0 ? "The first one" : "Found", [new() { itemId = Item.MONEY_COIN, quantity = 1 }]);
        });
        MenuPresentTop.ChangeScene();
        m_game.See("Found");
        Assert.False(ScreenSearch.IsShown(m_game.App, "The first one"));
        // Only the log's request is refused. The arrow would lead to the log, but after the error
        // the player must still be on the page of gifts, which the text about 30 days shows.
        m_game.Refuse(static path => path == "present/receivedLog");
        m_game.Tap("m_obj_arrow_r");
        m_game.Tap("OK");
        m_game.Refuse(null);
        m_game.See("Gifts wait 30 days, longer if you were away.");
        // 32 less 27 leaves five of these gifts, few enough for the oldest to appear. The page is
        // never opened again, so the list has to fetch the rest by itself.
        for (int taken = 0; taken < 27; taken++)
        {
            m_game.Tap("Take");
            m_game.Tap("OK");
        }
        m_game.See("The first one");
    }

    [Fact]
    public void A_new_level_shows_what_was_given_for_it()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Brings the player just below the last level, so that the 10,000 points added on the
        // server are enough to reach it.
        m_game.Teach(320_000);
        AddLevelUpPointInfo? gained = null;
        m_game.OnServer(request => gained = request.Service<Experience>().Add(10_000)); // to the last level
        // The dialog gets the very record that the server returned, so the amounts looked for
        // below are those that were granted.
        m_game.Scene.OpenScene(SceneID.ExpGet, new ExpGetDialog.SceneArgs { ExpInfo = gained });
        m_game.See("Level 100");
        foreach (SimpleItem item in gained!.levelUpList[0].addItemList)
            m_game.See("x" + item.quantity);
    }

    [Fact]
    public void A_trophy_that_was_earned_is_told()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Reached on the server only; the game hears of it when it comes to the pit box.
        m_game.OnServer(static request => request.Service<Server.Missions.Tally>().Reach("awakening.done", 1));
        m_game.Ask(Api.LoginBonusLogin, new()); // no greeting comes before it
        PitBoxScene.ChangeScene();
        m_game.See("New trophy");
    }

    [Fact]
    public void A_gift_that_does_not_fit_in_says_what_to_do()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request =>
        {
            // The stock is filled to its limit, so even a single further battery can't be taken.
            request.Ledger.Give(Item.MACHINE_BATTERY_ITEM_ID, Item.MAX_QUANTITY_OF_ITEM);
            request.Presents.Send(
                "Found",
                [
                    new()
                    {
                        itemId = Item.MACHINE_BATTERY_ITEM_ID,
                        quantity = 1,
                        rarity = 1,
                    },
                ]
            );
        });
        MenuPresentTop.ChangeScene();
        m_game.Tap("Take");
        m_game.See("You can't keep any more of these.");
    }

    [Fact]
    public void What_was_changed_on_a_card_is_saved_when_it_closes()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        string other = "";
        m_game.OnServer(request => other = request.Server.People.All[0].ProfileId);
        MenuProfileCard.OpenSceneAnotherProfile(manager: null, other);
        m_game.Tap("m_objFavoriteRoot");
        // The tap changes only the card on the screen. The server still counts nobody as followed
        // until the card closes.
        Assert.Equal(0, Follows());
        m_game.PressBack();
        // The scene goes away some frames after the key is pressed, and the change is sent by
        // then.
        m_game.FramesUntil(static () => !SceneStock.Contains(SceneID.ProfileCard));
        Assert.Equal(1, Follows());

        // Asks the server itself, not the state that the card holds.
        int Follows() => m_game.Ask(Api.FriendFollowList, new()).currentFollowCount;
    }

    [Fact]
    public void A_package_of_two_parts_stays_wrapped_when_there_is_room_for_one()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request =>
        {
            PartBox box = request.Service<PartBox>();
            // Leaves exactly one free place, where the package needs two. The loop ends because
            // each part made is loose and counted at once.
            while (box.Loose.Count() < PartBox.Most - 1)
                box.Make(MOTOR, 1);
        });
        m_game.Give((TWO_RINGS, 1));
        Footer.ChangeScene("itemlist");
        m_game.Tap("Wrapped parts");
        m_game.Tap("Roller");
        m_game.Tap("m_obj_icon");
        m_game.Tap("m_back_mode_button_execute");
        m_game.See("The garage has no room for it.");
        m_game.Tap("OK");

        var draws = MenuGashaManager.GetInstance();
        // The same package is then met by a second way, as the result of a draw. The result is set
        // by hand so that no draw has to happen.
        draws.GashaResult =
        [
            new()
            {
                itemId = TWO_RINGS,
                rarity = 1,
                quantity = 1,
            },
        ];
        MenuGashaResult.ChangeScene(draws);
        m_game.See("Parts in the garage");
        // There the package may not be chosen beforehand, and the key for opening must be off,
        // since opening would be refused here too.
        Assert.DoesNotContain(m_game.Scene.GameObject.GetComponentsInChildren<IconParts>(), static icon => icon.IsChecked);
        Assert.False(m_game.Scene.Transform.FindDeep("m_obj_button_open")!.GameObject.GetComponent<ButtonEx>()!.IsInteractable);
    }

    [Fact]
    public void A_part_in_a_storage_is_recycled_with_the_same_warnings_as_any_other()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(static request =>
        {
            int skill = request.Server.Masters.Rows<AwakeningSkillMaster>()[0].skillId;
            // The part carries an awakened skill and lies in a storage, so that both warnings
            // about skills must appear although it is not among the loose parts.
            PartDocument part = request.Service<PartBox>().Make(MOTOR, 3, [skill]);
            part.Storage = Item.STORAGE_NUMBER_FREE;
            request.Store.Save(part);
        });
        MenuInventoryGarageTop.ChangeScene(null);
        m_game.Come(SceneID.InventoryGarageTop);
        m_game.See("Free storage");
        // Switches the screen to the other list, where the part in the storage can be chosen.
        m_game.Scene.FindFacade<MenuInventoryGarageTop>()!.OnClickedButtonChangeList(1);
        m_game.Tap("Recycle");
        m_game.Tap("m_obj_icon");
        m_game.See("It has awakened skills.");
        m_game.Tap("OK");
        m_game.Tap("m_back_mode_button_execute");
        m_game.See("Awakened skills are lost with it. Their souls come back.");
        // Two warnings have been shown by now, yet the part is still counted; only the last OK
        // takes it away.
        Assert.Equal("1", Stored());
        m_game.Tap("OK");
        m_game.See("Recycling is done.");
        Assert.Equal("0", Stored());

        string Stored() => m_game.Scene.Transform.FindDeep("m_text_garage_parts_count")!.GameObject.GetComponent<Label>()!.Text;
    }

    [Fact]
    public void A_wrapped_part_gives_all_that_the_question_before_recycling_shows()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.Give((WRAPPED_MOTOR_WITH_SKILL, 1));
        Footer.ChangeScene("itemlist");
        m_game.Tap("Wrapped parts");
        m_game.Tap("Motor");
        m_game.Tap("Recycle");
        m_game.Tap("m_obj_icon");
        m_game.Tap("m_back_mode_button_execute");
        m_game.See("Awakened skills are lost with it. Their souls come back.");
        // Read while the question is open, as its icons go away with it. The package itself is
        // among them and is left out, which leaves just what is promised in return.
        int[] promised =
        [
            .. DialogRoot
                .GetInstance!.GetComponentsInChildren<IconParts>()
                .Select(static icon => icon.IconId)
                .Where(static id => id != WRAPPED_MOTOR_WITH_SKILL),
        ];
        Assert.Equal(3, promised.Length); // material, coins and the skill's soul
        m_game.Tap("OK");
        m_game.See("Recycling is done.");
        // One of each is enough to pass; the amounts are not compared.
        Assert.All(promised, static id => Assert.True(UserDataHolder.ItemList.GetItemQuantity(id) > 0, id.ToString()));
    }

    /// <summary>It stayed chosen, and was refused for ever.</summary>
    [Theory, InlineData("Recycle"), InlineData("To storage")]
    public void A_part_that_another_device_has_recycled_is_no_longer_chosen_once_it_is_refused(string task)
    {
        long part = 0;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(request => part = request.Service<PartBox>().Make(MOTOR, 3).Id);
        Footer.ChangeScene("itemlist");
        m_game.Tap("Parts");
        m_game.Tap("Motor");
        m_game.Tap(task);
        m_game.Tap("m_obj_icon");
        m_game.Tap("m_back_mode_button_execute");
        // Moving asks for the target first, which recycling does not. From here both tasks go the
        // same way.
        if (task == "To storage")
            m_game.Tap("Move");
        // The question has to be on the screen before the other device acts; otherwise the part
        // could not have been chosen at all.
        m_game.See("OK");
        m_game.Ask(Api.ItemSellInstanceItem, new() { sellInstanceItemList = [new() { instanceItemId = part, itemId = MOTOR }] });
        m_game.Tap("OK");
        m_game.See("This item isn't there any more.");
        m_game.Tap("OK");
        // The key is usable only with something chosen, so its being off shows that the lost part
        // was dropped from the choice.
        m_game.FramesUntil(static () => Footer.GetFacade()?.ExecuteButtonInteractable == false);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void After_a_refusal_what_is_left_is_still_chosen(bool is_server_busy)
    {
        List<long> parts = [];
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // Two equal parts are made, and their ids are kept to tell them apart from others at the
        // end.
        m_game.OnServer(request => parts = [.. Enumerable.Range(0, 2).Select(_ => request.Service<PartBox>().Make(MOTOR, 3).Id)]);
        Footer.ChangeScene("itemlist");
        m_game.Tap("Parts");
        m_game.Tap("Motor");
        m_game.Tap("Recycle");
        // Both icons have the same name, so they are touched by their place on the screen: first
        // and second in the first line.
        for (int i = 0; i < 2; i++)
            m_game.Touch(m_game.App.Interface.ScreenPlace(MenuPitboxSelectItem.GetFacade()!.GetLineItemIcon(0, i)!.RectTransform!).Center);
        m_game.Tap("m_back_mode_button_execute");
        m_game.See("OK");
        // Two reasons for a refusal. A busy server leaves both parts, so both must stay chosen; if
        // another device has sold the first, only the second is left.
        if (is_server_busy)
            m_game.Refuse(static path => path == Api.ItemSellInstanceItem.Path);
        else
            m_game.Ask(Api.ItemSellInstanceItem, new() { sellInstanceItemList = [new() { instanceItemId = parts[0], itemId = MOTOR }] });
        m_game.Tap("OK");
        m_game.Tap("OK"); // it has told why
        // The server answers again from here on. After a sale on the other device nothing was
        // being refused, and this changes nothing.
        m_game.Refuse(null);
        // Pressed without choosing anew. This works only if the remaining parts are still chosen,
        // and in both cases neither part may be left afterwards.
        m_game.Tap("m_back_mode_button_execute");
        m_game.Tap("OK");
        m_game.See("Recycling is done.");
        Assert.DoesNotContain(UserDataHolder.ItemListParts, part => parts.Contains(part.instanceItemId));
    }

    [Fact]
    public void The_details_of_a_part_that_another_device_has_recycled_close_once_its_mark_is_refused()
    {
        long part = 0;
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        m_game.OnServer(request => part = request.Service<PartBox>().Make(MOTOR, 3).Id);
        Footer.ChangeScene("itemlist");
        m_game.Tap("Parts");
        m_game.Tap("Motor");
        m_game.Tap("m_obj_icon");
        m_game.Tap("More");
        m_game.Tap("Mark");
        m_game.Tap("m_obj_button");
        // The part is sold while its mark is being chosen, so the OK below sends a mark for
        // something that is gone.
        m_game.Ask(Api.ItemSellInstanceItem, new() { sellInstanceItemList = [new() { instanceItemId = part, itemId = MOTOR }] });
        m_game.Tap("OK");
        m_game.See("This item isn't there any more.");
        m_game.Tap("OK");
        // The details belong to a part that no longer exists, so they must close and not only show
        // the message.
        m_game.FramesUntil(() => !ScreenSearch.IsShown(m_game.App, "Mark"));
    }

    [Fact]
    public void A_part_goes_into_a_storage_and_comes_back()
    {
        m_game.LogInWithMachine();
        m_game.SkipLessons();
        // The only motor to be counted later; it begins among the loose parts.
        m_game.OnServer(static request => request.Service<PartBox>().Make(MOTOR, 3));
        Footer.ChangeScene("itemlist");
        m_game.Tap("Parts");
        m_game.Tap("Motor");
        m_game.Tap("To storage");
        m_game.Tap("m_obj_icon");
        m_game.Tap("m_back_mode_button_execute");
        Move();
        Assert.Equal(0, Loose());
        Footer.ChangeScene("itemlist");
        m_game.Tap("Storage");
        m_game.Come(SceneID.InventoryGarageTop);
        // The facade is taken from the stock of scenes by its id, then switched to the list from
        // which parts are brought back.
        SceneStock.GetSceneObject(SceneID.InventoryGarageTop)!.FindFacade<MenuInventoryGarageTop>()!.OnClickedButtonChangeList(1);
        m_game.Tap("m_obj_icon");
        m_game.Tap("m_back_mode_button_execute");
        Move();
        Assert.Equal(1, Loose());

        // The same three steps serve both directions, into the storage and out of it.
        void Move()
        {
            m_game.Tap("Move");
            m_game.Tap("OK"); // sure
            m_game.Tap("OK"); // done
        }

        int Loose()
        {
            int count = 0;
            // Counts only motors, because other loose parts may be there from the start. The
            // server is asked, so a change shown merely on the screen would not pass.
            m_game.OnServer(request => count = request.Service<PartBox>().Loose.Count(static part => part.ItemId == MOTOR));
            return count;
        }
    }
}
