/*
 * Tests a body by letting a MachineSettingBuilder try it on a copy of the machine setting. The
 * builder is made at the first test that needs it, kept for later ones and destroyed with this
 * component.
 */
using Tavrin.Client.Race;
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Menu;

/// <summary>Tries whether a lent body fits the player's machine.</summary>
public sealed class MenuPvpMachineVerify : Component
{
    private MachineSettingBuilder? builder;

    protected override void OnDestroyed() => Destroy(builder.OrNull()?.GameObject);

    public bool Verify(MachineSetting? setting, UserRegistedBody? body) => Verify(setting, body, out _);

    /// <param name="removed">What would have to go.</param>
    public bool Verify(MachineSetting? setting, UserRegistedBody? body, out List<MachinePartsSetting> removed)
    {
        removed = [];
        // With no setting or no body there is nothing to clash, so the answer is yes with an empty
        // list.
        if (setting is null || body?.registedBodyItem is null)
            return true;
        if (!builder.IsAlive())
            builder = MachineSettingBuilder.CreateBuilder(is_setting_only: true, on_begin_build: null, on_finish_build: null);
        // The trial runs on a clone, so the caller's setting keeps its parts whatever the body
        // pushes out.
        builder.Setup(setting.DeepClone(), is_setting_only: true);
        bool fits = builder.TestSetParts(
            PositionId.BODY,
            MenuPvpRaceSelectMachineManager.GetMachinePartsFromUserRegistedBody(body),
            out List<MachinePartsSetting>? gone,
            identity_parts_is: true
        );
        removed = gone ?? removed;
        return fits;
    }
}
