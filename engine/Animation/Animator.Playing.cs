namespace Tavrin.Engine;

public sealed partial class Animator
{
    public AnimatorController? Controller { get => m_controller; set => m_controller = value; }
    public int LayerCount => m_controller?.Layers.Length ?? 0;

    /// <summary>Starts a state; the same one again restarts it. Layer -1 = the first that has it.</summary>
    public void Play(string state, int layer = -1, float normalizedTime = 0) { }
    public void Play(int stateHash, int layer = -1, float normalizedTime = 0) { }
    /// <summary>Blends into a state; the time is a share of the state that is left.</summary>
    public void CrossFade(string state, float normalizedDuration, int layer = -1, float normalizedTime = 0) { }
    /// <summary>Moves on by hand: 0 applies transitions and the pose at once, 10,000 reaches the final pose.</summary>
    public void Advance(float seconds) { }
    /// <summary>Back to the default states and parameters.</summary>
    public void Rebind() { }

    public AnimatorStateInfo GetState(int layer = 0) => default;
    public bool HasState(string state, int layer = -1) => false;
    public float GetLayerWeight(int layer) => 1;
    public void SetLayerWeight(int layer, float weight) { }

    public bool GetBool(string name) => false;
    public void SetBool(string name, bool value) { }
    public int GetInt(string name) => 0;
    public void SetInt(string name, int value) { }
    public float GetFloat(string name) => 0;
    public void SetFloat(string name, float value) { }
    public void SetTrigger(string name) { }
    public void ResetTrigger(string name) { }

    /// <summary>Plays another clip wherever the controller has the one of this name; cheap enough for hundreds of times a race.</summary>
    public void ReplaceClip(string clipName, AnimationClip? clip) { }
    /// <summary>Seconds of a clip of the controller, by its name; 0 when there is none.</summary>
    public float ClipLength(string clipName) => 0;
    public IReadOnlyList<AnimationClip> Clips => [];
}
