/*
 * Sorts test collections, classes, methods and cases by name, so that a run has one fixed order.
 * The assembly attributes register the same class for the four levels, and its four interface
 * methods hand their lists to one shared sort, differing only in the name they pick.
 */
using Xunit.v3;

[assembly: Xunit.TestCollectionOrderer(typeof(Tavrin.Tests.ByName))]
[assembly: Xunit.TestClassOrderer(typeof(Tavrin.Tests.ByName))]
[assembly: Xunit.TestMethodOrderer(typeof(Tavrin.Tests.ByName))]
[assembly: Xunit.TestCaseOrderer(typeof(Tavrin.Tests.ByName))]

namespace Tavrin.Tests;

/// <summary>The same order on every machine. The runner's own follows the folder that the tests lie in.</summary>
public sealed class ByName : ITestCollectionOrderer, ITestClassOrderer, ITestMethodOrderer, ITestCaseOrderer
{
    IReadOnlyCollection<T> ITestCollectionOrderer.OrderTestCollections<T>(IReadOnlyCollection<T> collections) =>
        Order(collections, static collection => collection.TestCollectionDisplayName);

    IReadOnlyCollection<T?> ITestClassOrderer.OrderTestClasses<T>(IReadOnlyCollection<T?> classes)
        where T : default => Order(classes, static type => type?.TestClassName);

    IReadOnlyCollection<T?> ITestMethodOrderer.OrderTestMethods<T>(IReadOnlyCollection<T?> methods)
        where T : default => Order(methods, static method => method?.MethodName);

    IReadOnlyCollection<T> ITestCaseOrderer.OrderTestCases<T>(IReadOnlyCollection<T> cases) =>
        Order(cases, static one => one.TestCaseDisplayName);

    /// <summary>
    /// Ordinal comparison ignores the machine's culture. OrderBy is stable, so equal names keep
    /// their incoming order, and a null name sorts first.
    /// </summary>
    private static List<T> Order<T>(IEnumerable<T> all, Func<T, string?> name) => [.. all.OrderBy(name, StringComparer.Ordinal)];
}
