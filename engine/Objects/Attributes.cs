namespace Tavrin.Engine;

/// <summary>
/// A field that scenes and templates fill, and that copies take over. References inside the copied tree point into the copy.
/// On a plain class: all its public fields are scene data, and copies get their own instance.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Class)]
public sealed class SceneDataAttribute : Attribute;

/// <summary>Order within each phase of a frame: lower runs earlier, 0 if not said.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class OrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>A static method without arguments that runs once before the first scene is loaded.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BeforeFirstSceneAttribute : Attribute;

/// <summary>Other names under which scenes and templates may name the class.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class AliasAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}
