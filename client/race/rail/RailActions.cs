/*
 * Gives a lane exchangeable ways to finish a machine's step: turning or moving it towards its
 * locator, making it blink, or switching it off after a wait. The rail controller holds one
 * current action, and its chase step calls Adjust after speed and heading are set, so an action
 * corrects what the chase has done. switchAction restores the outgoing action before it
 * initializes the next one, and keeps the objects for reuse. Blinking is left to a Blinker that
 * the lap-behind actions own, and Restore shows again what it has hidden.
 */
using System.Numerics;

namespace Tavrin.Client.Race;

public sealed partial class RailController
{
    /// <summary>What all actions know of their lane.</summary>
    private abstract class RailAction(RailController rail) : IRailAction
    {
        protected readonly RailController Rail = rail;
        protected Transform Body => Rail.m_physics_transform!;

        public abstract ActionType Type { get; }

        /// <summary>
        /// The short form passes a neutral pose. An action that turns the body would turn it
        /// towards the identity rotation, which is why Normal overrides this with nothing.
        /// </summary>
        public virtual void Adjust(float animation_time) => Adjust(animation_time, Quaternion.Identity, Vector3.Zero, Vector3.UnitY);

        public abstract void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up);

        public virtual bool IsEnd() => false;

        public virtual void Initialize() { }

        public virtual void Restore() { }

        /// <summary>
        /// Reaches 1 at half of the piece: 0.25 gives 0.5, and from 0.5 on the body takes the whole
        /// turn at once.
        /// </summary>
        protected static float RateOf(float animation_time) => Math.Clamp(2 * animation_time, 0, 1);

        /// <summary>
        /// Takes away a share of the angle that is left, per step: at 0.1 about 35 % of it remains
        /// after ten steps. Normalizing keeps rounding errors from piling up in a rotation that is
        /// built from its own last value.
        /// </summary>
        protected void Turn(Quaternion towards, float rate) =>
            Body.Rotation = Quaternion.Normalize(Rotations.Slerp(Body.Rotation, towards, rate));
    }

    /// <summary>On the ground a machine turns by itself and only leans towards the locator.</summary>
    private sealed class RailAction_Normal(RailController rail) : RailAction(rail)
    {
        public override ActionType Type => ActionType.Normal;

        public override void Adjust(float animation_time) { }

        public override void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up) =>
            Turn(anim_rotate, Rail.m_rail_point.IsLifting() ? RateOf(animation_time) : 0.1f);
    }

    private sealed class RailAction_RotateInherit(RailController rail) : RailAction(rail)
    {
        public override ActionType Type => ActionType.Inherit;

        public override void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up) =>
            Turn(anim_rotate, RateOf(animation_time));
    }

    /// <summary>Keeps its own pitch.</summary>
    private sealed class RailAction_RotateYZInherit(RailController rail) : RailAction(rail)
    {
        public override ActionType Type => ActionType.InheritYZ;

        /// <summary>
        /// Angles are in degrees and X is the pitch: a locator at (10, 90, 5) and a body pitched by
        /// -3 give (-3, 90, 5) as the aim.
        /// </summary>
        public override void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up) =>
            Turn(
                Rotations.FromAngles(Rotations.ToAngles(anim_rotate) with { X = Rotations.ToAngles(Body.Rotation).X }),
                RateOf(animation_time)
            );
    }

    /// <summary>Takes over the place too: for pieces on which only the locator knows the way.</summary>
    private class RailAction_ForceInherit(RailController rail) : RailAction(rail)
    {
        public override ActionType Type => ActionType.Inherit;

        public override void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up)
        {
            // The place follows at the share itself, the turn at twice that. At 0.25 the body
            // moves a quarter of the way and keeps 0.75 of its velocity; at 1 it sits on the
            // locator and stands still. The chase has to set its velocity before this, or it would
            // overwrite the cut.
            float share = Math.Clamp(animation_time, 0, 1);
            Body.Position = Vector3.Lerp(Body.Position, anim_position, share);
            // What it has gone already, it needn't go again in this step.
            if (Rail.m_machine_physics is { } physics)
                physics.Velocity *= 1 - share;
            Turn(anim_rotate, RateOf(animation_time));
        }
    }

    private class RailAction_PowerOff(RailController rail) : RailAction(rail)
    {
        private const float WITHIN_TIME = 2;
        private float m_wait_time,
            m_pace;
        private bool m_is_over;

        public override ActionType Type => ActionType.PowerOff;

        public override void Initialize() => (m_wait_time, m_pace, m_is_over) = (0, 0, false);

        public override bool IsEnd() => m_is_over;

        public override void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up) =>
            Adjust(animation_time);

        public override void Adjust(float animation_time)
        {
            m_wait_time += App.Current.Clock.Delta;
            // Over once and for all: when slow motion ends, it would wait again, and hide a machine that is shown with its result.
            // Nor does time that nearly stands still until the next one comes home end the run of who is over the line.
            float pace = App.Current.Clock.TimeScale;
            // The limit is 2 times the pace: 2 at normal speed, 1 at half speed. A machine that is
            // home keeps the highest scale seen, so a drop from 1 to 0.1 leaves its limit at 2;
            // the others follow the scale of the moment, and theirs falls to 0.2.
            m_pace = Rail.m_machine is { IsGoalRace: true } ? Math.Max(m_pace, pace) : pace;
            m_is_over |= m_wait_time > WITHIN_TIME * m_pace;
            if (!m_is_over || Rail.m_machine is not { } machine)
                return;
            machine.PowerOff();
            if (machine.IsGoalRace)
                machine.SetPhysicsNoPhysics(); // it is still looked at: nothing may push it
            else
                machine.GameObject.SetActive(false);
        }
    }

    private sealed class RailAction_ForLapBehind(RailController rail) : RailAction(rail)
    {
        private readonly Blinker m_blinker = new(rail, 2);
        public override ActionType Type => ActionType.ForLapBehind;

        public override void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up) =>
            Adjust(animation_time);

        public override void Adjust(float animation_time) => m_blinker.Step();

        public override void Initialize() => m_blinker.Gather();

        public override void Restore() => m_blinker.ShowAll();
    }

    private sealed class RailAction_PowerOffForLapBehind(RailController rail) : RailAction_PowerOff(rail)
    {
        private readonly Blinker m_blinker = new(rail, 4);

        public override void Initialize()
        {
            base.Initialize();
            m_blinker.Gather();
        }

        public override void Restore() => m_blinker.ShowAll();

        public override void Adjust(float animation_time)
        {
            base.Adjust(animation_time);
            m_blinker.Step();
        }
    }

    private sealed class RailAction_ForceInheritForLapBehind(RailController rail) : RailAction_ForceInherit(rail)
    {
        private readonly Blinker m_blinker = new(rail, 2);
        public override ActionType Type => ActionType.ForceInheritForLapBehind;

        public override void Initialize() => m_blinker.Gather();

        public override void Restore() => m_blinker.ShowAll();

        public override void Adjust(float animation_time, Quaternion anim_rotate, Vector3 anim_position, Vector3 target_up)
        {
            base.Adjust(animation_time, anim_rotate, anim_position, target_up);
            m_blinker.Step();
        }
    }

    /// <summary>Shows a lapped machine in one of so many fixed steps.</summary>
    private sealed class Blinker(RailController rail, int period)
    {
        private List<Renderer>? m_target_renderer;
        private MachineShadow? m_machine_shadow;
        private LEDComponent? m_lights;
        private LaserEffectController? m_glow;
        private int m_count;

        /// <summary>
        /// Searches the machine once and keeps the result, as a lane's actions are reused. Without
        /// a machine it leaves the list null: Show then does nothing and the next Gather tries
        /// again. Renderers below a TornadoController are left out and do not blink.
        /// </summary>
        public void Gather()
        {
            if (m_target_renderer is not null || rail.m_machine is not { } machine)
                return;
            m_target_renderer =
            [
                .. machine
                    .GetComponentsInChildren<Renderer>()
                    .Where(static r => r.GameObject.GetComponentInParent<TornadoController>(includeInactive: true) is null),
            ];
            m_machine_shadow = machine.GetComponent<MachineShadow>();
            m_lights = machine.GetComponentInChildren<LEDComponent>(includeInactive: true);
            m_glow = machine.GetComponentInChildren<LaserEffectController>(includeInactive: true);
        }

        public void Step()
        {
            // Counts first, shows on 0: a period of 2 gives hidden, shown, hidden, shown; a period
            // of 4 gives three hidden steps and one shown.
            m_count = (m_count + 1) % period;
            Show(m_count == 0);
        }

        public void ShowAll() => Show(true);

        private void Show(bool on)
        {
            if (m_target_renderer is null)
                return;
            foreach (Renderer renderer in m_target_renderer)
                if (!renderer.IsDestroyed)
                    renderer.Enabled = on;
            m_machine_shadow.OrNull()?.SetShadowEnable(on);
            // Restore comes through here too, and must not light up a machine whose power is off.
            if (m_lights.OrNull() is { } lights)
                lights.Enabled = on && rail.m_machine is { IsPowerOn: true };
            if (m_glow.OrNull() is { } glow)
                glow.Enabled = on;
        }
    }

    /// <summary>
    /// Indexed by the number of the ActionType, so the values have to lie in 0 to 7; a further kind
    /// needs a larger array and its own arm in the switch, whose last arm catches whatever is not
    /// named.
    /// </summary>
    private readonly IRailAction?[] m_actions = new IRailAction?[8];
    private IRailAction? m_rail_action;

    /// <summary>An action that calls itself what is asked for stays, and begins anew. Each kind is made once a lane.</summary>
    private void switchAction(ActionType new_action_type)
    {
        if (m_rail_action?.Type == new_action_type)
        {
            m_rail_action.Initialize();
            return;
        }
        // Before the change, or a machine hidden in its blink at this moment would stay hidden.
        m_rail_action?.Restore();
        m_rail_action = m_actions[(int)new_action_type] ??= new_action_type switch
        {
            ActionType.Normal => new RailAction_Normal(this),
            ActionType.Inherit => new RailAction_RotateInherit(this),
            ActionType.PowerOff => new RailAction_PowerOff(this),
            ActionType.ForLapBehind => new RailAction_ForLapBehind(this),
            ActionType.PowerOffForLapBehind => new RailAction_PowerOffForLapBehind(this),
            ActionType.ForceInherit => new RailAction_ForceInherit(this),
            ActionType.InheritYZ => new RailAction_RotateYZInherit(this),
            _ => new RailAction_ForceInheritForLapBehind(this),
        };
        m_rail_action.Initialize();
    }
}
