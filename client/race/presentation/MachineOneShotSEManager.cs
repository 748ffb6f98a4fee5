using System.Numerics;

namespace Tavrin.Client.Race;

/// <summary>Plays the knocks of all machines of a race. A knock stays where it happened, while its machine runs on.</summary>
[Order(10)] // after the cameras
public sealed class MachineOneShotSEManager : Component
{
    private sealed class ManagedPlayer(SoundPlayer player)
    {
        public readonly SoundPlayer Player = player;

        /// <summary>None once it has been told to stop.</summary>
        public GameObject? Target;
        public int PlayedID;
        public Vector3 Place;
    }

    private static MachineOneShotSEManager? s_instance;
    private readonly List<ManagedPlayer> m_managed_players = [];

    public static MachineOneShotSEManager? Instance => s_instance.OrNull();

    protected override void OnCreated() => s_instance = this;

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(s_instance, this))
            s_instance = null; // with the whole race below it
    }

    public void Initialize(int initial_pool_count)
    {
        while (m_managed_players.Count < initial_pool_count)
            AddPlayer();
    }

    private ManagedPlayer AddPlayer()
    {
        m_managed_players.Add(new ManagedPlayer(AddComponent<SoundPlayer>()));
        return m_managed_players[^1];
    }

    /// <summary>The same sound of one machine never lies over itself.</summary>
    public void Play(int id, GameObject? target_object)
    {
        if (target_object == null || RaceUtility.RaceMainCamera is null)
            return;
        ManagedPlayer? free = null;
        foreach (ManagedPlayer managed in m_managed_players)
        {
            if (!managed.Player.IsPlayingAnything())
                free ??= managed;
            else if (managed.PlayedID == id && managed.Target == target_object)
                return;
        }
        free ??= AddPlayer();
        free.Target = target_object;
        free.PlayedID = id;
        free.Place = target_object.Transform.Position;
        free.Player.Priority = 1 - SoundControlParamUtility.Locate(free.Player, free.Place);
        free.Player.PlaySound(ResourceUtility.MachineSECueSheetName, id);
    }

    public void StopAllTarget(GameObject? target_object)
    {
        foreach (ManagedPlayer managed in m_managed_players)
        {
            if (managed.Target is null || managed.Target != target_object)
                continue;
            managed.Player.StopSoundAll(immediately: false);
            managed.Target = null;
        }
    }

    public void StopAll() => m_managed_players.ForEach(static managed => managed.Player.StopSoundAll(immediately: true));

    protected override void OnLateUpdate()
    {
        foreach (ManagedPlayer managed in m_managed_players)
            if (managed.Player.IsPlayingAnything())
                SoundControlParamUtility.Locate(managed.Player, managed.Place);
    }
}

public static class SoundControlParamUtility
{
    /// <summary>Tells a player how far from the race's ear its sounds are, and in which direction. Answers the distance, 1 where nothing
    /// is heard any more.</summary>
    public static float Locate(SoundPlayer player, Vector3 place)
    {
        if (RaceUtility.RaceEar is not { } ear)
            return 1;
        var way = Vector3.Transform(place - ear.Transform.Position, Quaternion.Inverse(ear.Transform.Rotation));
        float distance = Math.Min(way.Length() / ResourceUtility.GetSoundControlRatioData().MaxDistance, 1);
        player.SetControl("Distance", distance);
        player.SetControl("Pan_H", 0.5f + MathF.Atan2(way.X, way.Z) / MathF.Tau); // 0.5 ahead, 0.25 left, 0.75 right
        player.SetControl("Pan_V", 0.5f + MathF.Atan2(way.Y, (way with { Y = 0 }).Length()) / MathF.PI); // 0 below, 1 above
        return distance;
    }
}
