/*
 * Turns the marked methods of the groups into a table from path to handler, once, when Routes is
 * made. Each mark becomes one Route through Bind, which looks up the command and wraps the method
 * by BindExact or BindAlike in a delegate of one common form. Unknown paths, doubles and, for
 * exact handlers, wrong signatures throw there. Later Find only reads the table, and Run calls the
 * handler.
 */
using System.Reflection;

namespace Tavrin.Server;

/// <summary>A command of the protocol, and the method that answers it.</summary>
internal sealed record Route(Command Command, CommandGroup Group, CommandAttribute Mark)
{
    public string Path => Command.Path;
    public Effort Effort => Mark.Effort;
    /// <summary>
    /// For a command that reads, AgainBecause makes no difference; a change counts as once per
    /// nonce until its mark gives a reason.
    /// </summary>
    public bool OncePerNonce => !Mark.Reads && Mark.AgainBecause == "";

    public required Func<Request, ApiTavrinRequest, ApiTavrinResponse> Handler { private get; init; }

    public ApiTavrinResponse Run(Request request, ApiTavrinRequest body)
    {
        // One method can answer several paths, so the request is told which one before the handler
        // runs.
        request.Path = Path;
        return Handler(request, body);
    }
}

/// <summary>Finds who answers a path.</summary>
internal sealed class Routes
{
    private readonly Dictionary<string, Route> m_routes = [];

    public Routes(IEnumerable<CommandGroup> groups)
    {
        foreach (CommandGroup group in groups)
        {
            // DeclaredOnly leaves out inherited methods: a marked method in a shared base class
            // gets no route from the groups below it.
            foreach (
                MethodInfo method in group.GetType().GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
            )
            {
                foreach (CommandAttribute mark in method.GetCustomAttributes<CommandAttribute>())
                {
                    if (!m_routes.TryAdd(mark.Path, Bind(group, method, mark)))
                        throw new InvalidDataException($"{mark.Path} has two handlers, one of them {group.GetType().Name}.{method.Name}");
                }
            }
        }
    }

    public IEnumerable<Route> All => m_routes.Values;

    public Route? Find(string path) => m_routes.GetValueOrDefault(path);

    private static Route Bind(CommandGroup group, MethodInfo method, CommandAttribute mark)
    {
        Command command = Api.Find(mark.Path)
            ?? throw new InvalidDataException($"{group.GetType().Name}.{method.Name}: no command {mark.Path}");
        return new Route(command, group, mark)
        {
            Handler = mark.IsAlike ? BindAlike(group, method, command) : BindExact(group, method, command),
        };
    }

    private static Func<Request, ApiTavrinRequest, ApiTavrinResponse> BindExact(CommandGroup group, MethodInfo method, Command command)
    {
        ParameterInfo[] parameters = method.GetParameters();
        // The count is tested first, so the indexes behind it hold. The body may be declared as a
        // base type of the command's request, but the response must be exactly the command's.
        bool fits =
            parameters.Length is 1 or 2
            && parameters[0].ParameterType == typeof(Request)
            && (parameters.Length == 1 || parameters[1].ParameterType.IsAssignableFrom(command.Request))
            && method.ReturnType == command.Response;
        if (!fits)
        {
            throw new InvalidDataException(
                $"{group.GetType().Name}.{method.Name} must be {command.Response.Name} {method.Name}(Request, {command.Request.Name})"
            );
        }
        var invoker = MethodInvoker.Create(method);
        return parameters.Length == 1
            ? (request, _) => (ApiTavrinResponse)invoker.Invoke(group, request)!
            : (request, body) => (ApiTavrinResponse)invoker.Invoke(group, request, body)!;
    }

    private static Func<Request, ApiTavrinRequest, ApiTavrinResponse> BindAlike(CommandGroup group, MethodInfo method, Command command)
    {
        ParameterInfo[] parameters = method.GetParameters();
        var invoker = MethodInvoker.Create(method);
        return (request, body) =>
        {
            // The body is carried into a new object of the method's own type, and the answer into
            // a new response of the command's, both by way of JSON. So the method's body type
            // needs a constructor without parameters.
            object? answer =
                parameters.Length == 1
                    ? invoker.Invoke(group, request)
                    : invoker.Invoke(group, request, Alike(body, Activator.CreateInstance(parameters[1].ParameterType)!));
            return (ApiTavrinResponse)Alike(answer!, command.NewResponse());
        };

        static object Alike(object from, object to)
        {
            Json.Overwrite(Json.WriteBytes(from), to);
            return to;
        }
    }
}
