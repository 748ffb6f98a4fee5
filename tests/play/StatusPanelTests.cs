/*
 * Drives the status panels and the calculations behind them in a running game and compares them
 * with the user and master data. xUnit builds a new instance for each test, so the constructor
 * logs in and refreshes the static holders before any test reads them. Tests either call
 * StatusUtility directly or open a panel, call its click handlers, give it time with Wait and then
 * read labels by their object names. Panels hang under the transform of the running game's scene,
 * and Dispose ends that game after each test.
 */
using Tavrin.Client.Menu;
using Tavrin.Engine;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Play;

/// <summary>What the panel shows of a new player's machines and parts is what the server races them with.</summary>
public sealed class StatusPanelTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public StatusPanelTests()
    {
        // The login comes before the refresh, because the holders are filled with the data of the
        // player who is logged in. The tests then read machines from MachineList without asking
        // for them again.
        m_game.LogInWithMachine();
        m_game.Refresh(
            UserDataHolder.UserInfo,
            UserDataHolder.ItemListUnopenedParts,
            UserDataHolder.MachineList,
            UserDataHolder.ItemListParts
        );
    }

    public void Dispose() => m_game.Dispose();

    /// <summary>
    /// Takes the first label of that object name anywhere below the panel. First throws when there
    /// is none, so a renamed label fails the test instead of giving an empty text.
    /// </summary>
    private string Shown(MenuStatusMain panel, string name) =>
        panel.GetComponentsInChildren<Label>().First(label => label.GameObject.Name == name).Text;

    [Fact]
    public void Numbers_of_a_machine_are_the_servers()
    {
        List<Machine> machines = UserDataHolder.MachineList.Body.machineList;
        // With an empty list the loop below would run zero times and the test would pass having
        // compared nothing.
        Assert.NotEmpty(machines);
        foreach (Machine machine in machines.Where(machine => machine.machinePartsSettingList.Count > 0))
        {
            List<StatusViewInfo> values = StatusUtility.GetMachineStatusViewInfoList(
                MenuUtility.CreateMachineSetting(machine),
                customize_instance_list: null,
                machine.addParamItemIdList,
                style_over_limit_count: -1
            );
            List<BasicParameterInfo> basics = StatusUtility.GetBasicParameterInfoList(values);
            // The first entry is left out here and only counts in the sum below. The others are
            // matched by parameter id and not by position, so the two lists may differ in order;
            // an id that the panel's list lacks fails on the null. The tolerance of 0.01 takes up
            // rounding from the division in Unscaled.
            Assert.All(machine.calcBasicParams.Skip(1), param =>
                Assert.Equal(
                    Unscaled(param),
                    basics.Find(basic => basic.BasicMaster.raceBasicParamId == param.paramUnitsId)!.Total.BodySkillCorrectionNum,
                    0.01f
                )
            );
            // The score covers every entry, the first included. Both sides are cut to whole
            // numbers, so 151.2 and 151.9 count as equal but 151.9 and 152.0 don't.
            Assert.Equal((int)machine.calcBasicParams.Sum(Unscaled), (int)StatusUtility.GetStatuViewInfoScore(values).Num);
        }
    }

    /// <summary>
    /// The server's values are multiplied by the div of their unit: a value of 1200 with a div of
    /// 100 becomes 12. Math.Max turns a div of 0 into 1, which leaves the value as it is and avoids
    /// a division by zero.
    /// </summary>
    private static float Unscaled(RaceParam param) =>
        param.value / Math.Max(1, MasterDataHolder.ItemRaceParamUnits!.GetItemRaceParamUnits(param.paramUnitsId)!.div);

    [Fact]
    public void Every_tab_opens_and_a_part_leads_back_to_its_machine()
    {
        MachineSetting machine = MenuUtility.CreateMachineSetting(0)!;
        MenuStatusMain panel = MenuStatusMain.Instantiate(
            new MenuStatusMain.Arg(MenuStatusMain.SceneType.TuneUpMachine, machine, parent: m_game.Scene.RectTransform)
        )!;
        m_game.Wait(60);
        Assert.Equal(machine.name, Shown(panel, "m_text_name"));
        for (int tab = 0; tab < 4; tab++)
        {
            panel.OnClickedButtonTab(tab);
            m_game.Wait(30);
            Assert.Equal(tab, panel.SelectTabIndex);
        }
        // Position 3 is the motor's, and the icon clicked next is named by the same number, so the
        // name expected below belongs to the part that was clicked.
        MachineParts motor = machine.machinePartsSettingList.Find(setting => setting.positionId == 3)!.parts!;
        panel.OnClickedButtonPartsIcon(3);
        m_game.Wait(120);
        Assert.Equal(
            (MenuStatusMain.InfoType.Parts, MenuUtility.GetItemName(motor.partsId)),
            (panel.SelectInfoType, Shown(panel, "m_text_name"))
        );
        // Going downwards, the tabs are opened once more while a part is shown, and the run ends
        // on tab 0.
        for (int tab = 3; tab >= 0; tab--)
        {
            panel.OnClickedButtonTab(tab);
            m_game.Wait(30);
        }
        // While a part is shown, closing goes one step back to the machine. The panel must survive
        // it, since its state is read afterwards.
        panel.OnClickedButtonClose();
        m_game.Wait(120);
        Assert.Equal((MenuStatusMain.InfoType.Machine, MenuStatusMain.TabType.Parts), (panel.SelectInfoType, panel.SelectTabType));
    }

    [Fact]
    public void A_new_mark_stands_on_every_icon_of_the_part()
    {
        MachineSetting machine = MenuUtility.CreateMachineSetting(0)!;
        MachineParts motor = machine.machinePartsSettingList.Find(setting => setting.positionId == 3)!.parts!;
        // The grid is opened before the mark is set, so the test covers icons that already stand
        // on the screen and have to follow the change.
        MenuStatusParts grid = MenuStatusParts.Instantiate(
            new MenuStatusParts.Arg(MenuStatusParts.InfoType.SelectPosition, machine.machinePartsSettingList)
            {
                Parent = m_game.Scene.RectTransform,
            }
        )!;
        MenuStatusOther
            .Instantiate(
                new(
                    new MenuUtility.ItemInfo(motor.instanceId, motor.partsId, 1, pit: -1, awaked_rank: 0, flag_check: true),
                    FlagViewLock: true,
                    m_game.Scene.RectTransform
                )
            )!
            .OnClickedButtonFavorite();
        m_game.Wait(30);
        // The dialog's place in the scenes isn't known here, so all loaded scenes are searched.
        // Single fails if there is no check box or more than one, which keeps the test from
        // ticking a wrong one.
        m_game
            .App.Scenes.Loaded.SelectMany(static scene => scene.RootObjects)
            .SelectMany(static root => root.GetComponentsInChildren<CheckBox>())
            .Single()
            .SetCheckFlag(1, true);
        m_game.Tap("OK");
        m_game.Wait(60);
        // The motor's icon must carry the mark, while the gear's shows that it went to this one
        // part and not to the whole grid.
        Assert.Equal(2, grid.GetPositionIcon(MenuUtility.TuneUpPositionIndex.Motor)!.Mark);
        Assert.Equal(0, grid.GetPositionIcon(MenuUtility.TuneUpPositionIndex.Gear)!.Mark);
    }

    [Fact]
    public void A_larger_front_tyre_promises_no_speed()
    {
        // The first pair falls in speed with the larger tyre. The second pair rises, so the fall
        // can't come from a rule that lowers all tyres.
        Assert.True(Straight(14200500) < Straight(14200100));
        Assert.True(Straight(14300500) > Straight(14300100));

        static float Straight(int tyre) =>
            StatusUtility
                .GetBasicParameterInfoList(
                    StatusUtility.GetPartsStatusViewInfoList(MasterDataHolder.ItemRaceParam!.GetItemRaceParam(tyre), null, null),
                    tyre
                )[0]
                .Total.CorrectionNum;
    }

    [Fact]
    public void A_grip_that_is_good_enough_has_a_key_that_explains_it()
    {
        // Neither panel is closed. The tyre that must lack the key is opened first, as the key of
        // the other panel could otherwise still be on the screen when its absence is checked.
        const int RUBBER = 14200100,
            FOAM = 14200500;
        Open(RUBBER);
        Assert.False(IsShown("Pulling grip"));
        Open(FOAM);
        m_game.Tap("Pulling grip");
        m_game.Wait(30);
        Assert.True(IsShown("0.85"));

        bool IsShown(string text) => Game.Driving.ScreenSearch.IsShown(m_game.App, text);
        void Open(int item_id)
        {
            MenuStatusMain.Instantiate(
                new MenuStatusMain.Arg(
                    MenuStatusMain.SceneType.HoldIconInfo,
                    new MenuUtility.ItemInfo(item_id, 1, flag_check: false),
                    parent: m_game.Scene.RectTransform
                )
            );
            m_game.Wait(30);
        }
    }

    [Fact]
    public void A_first_part_tells_what_its_next_rank_needs()
    {
        MachineParts motor = MenuUtility.CreateMachineSetting(0)!.machinePartsSettingList.Find(setting => setting.positionId == 3)!.parts!;
        MenuStatusMain panel = MenuStatusMain.Instantiate(
            new MenuStatusMain.Arg(
                MenuStatusMain.SceneType.InventryParts,
                new MenuUtility.ItemInfo(motor.instanceId, motor.partsId, 1, pit: -1, awaked_rank: 0, flag_check: true),
                parent: m_game.Scene.RectTransform
            )
        )!;
        // The label is read only after its tab was opened and had time to fill. The part is passed
        // with an awaked_rank of 0, so the 2 is what the step from there costs.
        panel.OnClickedButtonTab(3);
        m_game.Wait(60);
        Assert.Equal("2", Shown(panel, "m_use_exp_text"));
    }
}
