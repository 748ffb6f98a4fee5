using Tavrin.Client.Menu;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;
using Tavrin.Server;
using Tavrin.Server.Garage;

namespace Tavrin.Tests.Play;

/// <summary>A part's customize slots, without a lesson.</summary>
public sealed class UpgradeTests
{
    [Fact]
    public void A_grade_is_rolled_as_often_as_wanted_and_the_slots_are_still_there()
    {
        const int motor_reset_card = 80400300,
            faster = 31037,
            great = 2;
        using var game = new RunningGame();
        game.LogInWithMachine();
        game.SkipLessons();
        long motor = 0;
        game.OnServer(request =>
        {
            motor = request.Service<Machines>().All.Single().Positions[PositionId.MOTOR];
            PartDocument part = request.Service<PartBox>().Get(motor);
            part.Customize =
            [
                new CustomizeSlot
                {
                    customizeId = faster,
                    result = great,
                    customizeLevel = 1,
                },
            ];
            request.Store.Save(part);
        });
        game.Give((motor_reset_card, 9));
        MenuUpgradeList.ChangeScene(
            manager: null,
            PositionId.MOTOR,
            motor,
            MenuUpgradeList.MenuType.Invalid,
            select_slot: -1,
            item_compare: null,
            machine_setting: null,
            machine_setting_tuneup_default: null
        );
        game.Tap("m_obj_reset");
        game.Tap("OK");
        game.Tap("Roll again");
        game.Tap("Roll again");
        game.Tap("Cancel");
        game.Tap("m_obj_reset");
        game.See("1/6");
    }
}
