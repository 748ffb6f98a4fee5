using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>
/// One machine under edit: keeps its setting in order and its model in step with it. Rules of what fits where and the dress-up
/// of the body stand in the other parts of this class.
/// </summary>
public sealed partial class MachineSettingBuilder : Component
{
    private const int CAPACITY_PARTS = 40,
        CAPACITY_PAIR_PARTS = 25;

    /// <summary>One built model with its twin on the other side.</summary>
    private sealed record SettingLink(GameObject Model, GameObject? Twin, long instance_id, int position_id, int parts_id)
    {
        public GameObject? this[int index] => index == 0 ? Model : Twin;
    }

    public event Action<GameObject>? OnBeginBuild;
    public event Action<GameObject>? OnFinishBuild;

    private MachineSetting? m_machine_setting;

    /// <summary>As last built.</summary>
    private MachineSetting? m_prev_machine_setting;
    private readonly List<SettingLink> m_setting_links = [];

    /// <summary>The machine before, which is seen until the next one is ready.</summary>
    private readonly List<SettingLink> m_standing_links = [];
    private MachineShadowEffect? m_preview_shadow;
    private RaceObjectCache? m_parts_object_cache;
    private ObjectCache? m_pair_parts_object_cache;
    private Routine? m_build_routine;
    private IHandle? m_build_handle;
    private GameObject? m_temporary_object;

    /// <summary>Edits change the setting and leave the model until <see cref="BuildObject"/>.</summary>
    public bool IsSettingOnly { get; set; }
    public bool IsBuilding => m_build_routine is not null;

    public static MachineSettingBuilder CreateBuilder(
        bool is_setting_only,
        Action<GameObject>? on_begin_build,
        Action<GameObject>? on_finish_build
    )
    {
        MachineSettingBuilder builder = new GameObject("Builder").AddComponent<MachineSettingBuilder>();
        if (on_begin_build is not null)
            builder.OnBeginBuild += on_begin_build;
        if (on_finish_build is not null)
            builder.OnFinishBuild += on_finish_build;
        builder.IsSettingOnly = is_setting_only;
        return builder;
    }

    /// <summary>Takes the setting itself: give a copy if the original must not change.</summary>
    public void Setup(MachineSetting? machine_setting, bool is_setting_only, bool is_force_setting = false)
    {
        if (machine_setting is null)
            return;
        if (m_parts_object_cache is null)
        {
            m_parts_object_cache = new RaceObjectCache(
                static (id, _, on_finished, is_direct) => MachinePartsFactory.CreatePartsASync(id, on_finished, is_direct),
                GameObject,
                CAPACITY_PARTS
            );
            m_pair_parts_object_cache = new ObjectCache(create: null, GameObject, CAPACITY_PAIR_PARTS);
            // Asked for once, so that it is there when the first body sits down.
            bool is_loaded = false;
            if (!ResourceUtility.IsTutorialMode())
                ResourceUtility.GetBodyOffsetData(0, ref is_loaded);
        }
        m_machine_setting = machine_setting;
        using (new SettingBackupScope(this, is_setting_only))
            adjustSettingData();
    }

    public void BuildObject()
    {
        if (!IsSettingOnly)
            return;
        using (new SettingBackupScope(this, is_setting_only: false))
            adjustSettingData();
    }

    public void Abort() => releasePartsObject();

    /// <summary>Ends the editing. The model stays where it is and belongs to whoever holds the node.</summary>
    public void Detach()
    {
        m_setting_links.Clear();
        Destroy(this);
    }

    public GameObject? GetChassisObject() => GetLink(PositionId.CHASSIS)?.Model;

    public bool HasRollerModel() =>
        m_setting_links.Exists(static l => l.position_id is >= PositionId.FRONT_ROLLER_TOP and <= PositionId.REAR_ROLLER_BOTTOM);

    public bool HasMassDamperModel() =>
        m_setting_links.Exists(static l => l.position_id is >= PositionId.FRONT_MASSDAMPER and <= PositionId.REAR_MASSDAMPER);

    private SettingLink? GetLink(int position_id) => m_setting_links.Find(l => l.position_id == position_id);

    private BodyPartsController? BodyController => GetLink(PositionId.BODY)?.Model.OrNull()?.GetComponent<BodyPartsController>();

    /// <summary>After every change: sorts the parts, and builds when the model would look different.</summary>
    private void adjustSettingData()
    {
        if (m_machine_setting is null)
            return;
        m_machine_setting.machinePartsSettingList = [.. m_machine_setting.machinePartsSettingList.OrderBy(static s => s.positionId)];
        if (IsSettingOnly)
            return;
        if (isEqualsSettings())
        {
            OnBeginBuild?.Invoke(GameObject);
            OnFinishBuild?.Invoke(GameObject);
            return;
        }
        StopBuild();
        if (GetChassisObject().OrNull() is { ActiveSelf: true })
        {
            PutAway(m_standing_links);
            m_standing_links.AddRange(m_setting_links);
            m_setting_links.Clear();
        }
        else
            PutAway(m_setting_links);
        buildMachineObject();
    }

    private static bool IsWithoutLook(int position) =>
        position is PositionId.GEAR or PositionId.FRONT_SETTING_WEIGHT or PositionId.REAR_SETTING_WEIGHT
        || RaceUtility.IsAccessoryPosition(position);

    private bool isEqualsSettings()
    {
        if (m_prev_machine_setting is null || GetChassisObject() == null)
            return false;
        MachinePartsSetting[] before = Visible(m_prev_machine_setting),
            now = Visible(m_machine_setting!);
        if (before.Length != now.Length)
            return false;
        for (int i = 0; i < now.Length; i++)
        {
            if (before[i].positionId != now[i].positionId || before[i].parts?.partsId != now[i].parts?.partsId)
                return false;
            if (now[i].positionId == PositionId.BODY && !IsDressedAlike(before[i].parts, now[i].parts))
                return false;
        }
        return true;

        static MachinePartsSetting[] Visible(MachineSetting setting) =>
            [.. setting.machinePartsSettingList.Where(static s => !IsWithoutLook(s.positionId))];
        static bool IsDressedAlike(MachineParts? a, MachineParts? b)
        {
            if (a?.dressUpList is null || b?.dressUpList is null)
                return a?.dressUpList is null == b?.dressUpList is null;
            return a
                .dressUpList.OrderBy(static d => d.type)
                .Select(static d => (d.type, d.value))
                .SequenceEqual(b.dressUpList.OrderBy(static d => d.type).Select(static d => (d.type, d.value)));
        }
    }

    /// <summary>Stops what is being built and puts the models away for reuse.</summary>
    private void releasePartsObject()
    {
        StopBuild();
        PutAway(m_setting_links);
        PutAway(m_standing_links);
        m_preview_shadow.OrNull()?.GameObject.SetActive(false);
    }

    /// <summary>The machine before stays until another one is built.</summary>
    public void StopBuild()
    {
        m_prev_machine_setting = null;
        m_build_routine?.Stop();
        m_build_handle?.Abort();
        m_build_routine = null;
        m_build_handle = null;
        RaceUtility.DestroyNode(m_temporary_object);
        m_temporary_object = null;
    }

    private void PutAway(List<SettingLink> links)
    {
        if (links.Find(static link => link.position_id == PositionId.CHASSIS)?.Model.OrNull() is { } chassis)
            foreach (IAttachRequestable requestable in chassis.GetComponentsInChildren<IAttachRequestable>(includeInactive: true))
                requestable.AbortRequest();
        // From the leaves up, so that nothing is put away together with what hangs on it.
        for (int i = links.Count - 1; i >= 0; i--)
        {
            SettingLink link = links[i];
            link.Model.OrNull()?.Transform.SetParent(null, keepWorldPlacement: false);
            link.Twin.OrNull()?.Transform.SetParent(null, keepWorldPlacement: false);
        }
        foreach (SettingLink link in links)
        {
            m_parts_object_cache?.Push(link.parts_id, 0, link.Model.OrNull());
            m_pair_parts_object_cache?.Push(link.parts_id, link.Twin.OrNull());
        }
        links.Clear();
    }

    /// <summary>The machine before makes way. Whoever wants a shadow gives one to the new machine.</summary>
    private void TellBuilt()
    {
        PutAway(m_standing_links);
        m_preview_shadow.OrNull()?.GameObject.SetActive(false);
        OnFinishBuild?.Invoke(GameObject);
    }

    /// <summary>Hidden in the middle of its building, it has stopped there.</summary>
    protected override void OnEnabled()
    {
        if (m_build_routine is { IsOver: true })
            adjustSettingData();
    }

    protected override void OnDestroyed()
    {
        m_build_routine?.Stop();
        m_build_handle?.Abort();
        RaceUtility.DestroyNode(m_temporary_object);
        if (GetChassisObject().OrNull() is { } chassis)
            foreach (IAttachRequestable requestable in chassis.GetComponentsInChildren<IAttachRequestable>(includeInactive: true))
                requestable.AbortRequest();
        m_parts_object_cache?.Dispose();
        m_pair_parts_object_cache?.Dispose();
    }

    /// <summary>Another setting-only mode for as long as it lasts.</summary>
    public readonly struct SettingBackupScope : IDisposable
    {
        private readonly MachineSettingBuilder m_builder;
        private readonly bool m_backup;

        public SettingBackupScope(MachineSettingBuilder builder, bool is_setting_only)
        {
            m_builder = builder;
            m_backup = builder.IsSettingOnly;
            builder.IsSettingOnly = is_setting_only;
        }

        public void Dispose() => m_builder.IsSettingOnly = m_backup;
    }
}
