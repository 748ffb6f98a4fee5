/*
 * Answers which motors, plates and bodies count as special, and which ids replace them.
 * ResourceUtility asks about a model first and fetches a replacement if the answer does not suit
 * the chassis.
 */
namespace Tavrin.Client.Race;

/// <summary>Parts that look different on some chassis, and what is shown in their place.</summary>
public sealed class VisualChassisDataScriptableObject : EngineObject
{
    public const string AssetPath = "Data/VisualChassisData.asset";

    [SceneData]
    public sealed class ForVisualMotor
    {
        /// <summary>
        /// Model numbers, whereas the replacements below are whole item ids that go back to the
        /// caller in place of the part's own. A motor not listed here counts as single.
        /// </summary>
        public List<short> DualMotorID = [];
        public int ReplaceSingleMotor;
        public int ReplaceDualMotor;
    }

    [SceneData]
    public sealed class ForVisualRearPlate
    {
        public List<short> DualPointPlateID = [];
        public int ReplaceNormalID;
        public int ReplaceWithTopID;
    }

    [SceneData]
    public sealed class ForVisualSidePlateAndBody
    {
        /// <summary>
        /// This list, the one below and the object holding them may be null; the lookups then
        /// answer false.
        /// </summary>
        public List<short>? PoleSidePlateID = [];
        public List<short>? DamperBodyID = [];
    }

    [SceneData]
    private ForVisualMotor m_for_visual_motor_data = new();

    [SceneData]
    private ForVisualRearPlate m_for_visual_rear_plate_data = new();

    [SceneData]
    private ForVisualSidePlateAndBody? m_for_visual_side_plate_and_body_data = new();

    /// <summary>
    /// The cast loses nothing for numbers from ModelOf, which stay below 1000; a full item id would
    /// be cut off and could match a wrong model.
    /// </summary>
    public bool IsDualMotor(int model_id) => m_for_visual_motor_data.DualMotorID.Contains((short)model_id);

    public int GetReplaceMotorID(bool for_dual_chassis) =>
        for_dual_chassis ? m_for_visual_motor_data.ReplaceDualMotor : m_for_visual_motor_data.ReplaceSingleMotor;

    public bool IsDualPointPlate(int model_id) => m_for_visual_rear_plate_data.DualPointPlateID.Contains((short)model_id);

    public int GetReplaceRearPlateID(bool with_top_roller) =>
        with_top_roller ? m_for_visual_rear_plate_data.ReplaceWithTopID : m_for_visual_rear_plate_data.ReplaceNormalID;

    public bool IsPoleSidePlate(int model_id) => m_for_visual_side_plate_and_body_data?.PoleSidePlateID?.Contains((short)model_id) ?? false;

    public bool IsDamperBody(int model_id) => m_for_visual_side_plate_and_body_data?.DamperBodyID?.Contains((short)model_id) ?? false;
}
