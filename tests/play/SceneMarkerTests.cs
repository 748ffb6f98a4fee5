/*
 * Checks by reflection that the parameters of scene methods marked with an attribute match, in
 * type and order, the list GivenBy holds for that attribute.
 */
using System.Reflection;

namespace Tavrin.Tests.Play;

/// <summary>A marked method is only bound when its scene is opened; one that doesn't fit would never be called.</summary>
public sealed class SceneMarkerTests
{
    [Fact]
    public void Every_marked_method_takes_what_its_event_gives()
    {
        // DeclaredOnly lists a method under the type that declares it, so an inherited one isn't
        // reported again for derived types.
        const BindingFlags OWN = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        IEnumerable<string> unfit =
            from type in typeof(SceneObject).Assembly.GetTypes()
            from method in type.GetMethods(OWN)
            from marker in method.GetCustomAttributes<OnSceneBehaviourMethodAttribute>()
            where !method.GetParameters().Select(static parameter => parameter.ParameterType).SequenceEqual(GivenBy(marker))
            select $"{type.Name}.{method.Name}";
        Assert.Empty(unfit);
    }

    /// <summary>
    /// Types must be equal, not just assignable: a method marked as finished passes with (object)
    /// but not with (string). Markers without an arm of their own demand an empty parameter list.
    /// </summary>
    private static Type[] GivenBy(OnSceneBehaviourMethodAttribute marker) =>
        marker switch
        {
            CalledOnSceneInitializeEndAttribute => [typeof(SceneObject), typeof(object[])],
            CalledOnSceneFinishedAttribute => [typeof(object)],
            CalledOnSceneHTTPConnectionSetAttribute => [typeof(HTTPConnection)],
            _ => [],
        };
}
