using System.Reflection;
using Tavrin.Protocol;

namespace Tavrin.Server;

/// <summary>A command of the protocol with what the server knows about it.</summary>
internal sealed record Route(Command Command, string Group, bool ChangesState, bool OncePerNonce, Effort Effort)
{
    public string Path => Command.Path;

    public required Func<Request, ApiTavrinRequest, ApiTavrinResponse> Handler { private get; init; }

    public ApiTavrinResponse Run(Request request, ApiTavrinRequest body)
    {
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
        Dictionary<string, Func<Request, ApiTavrinRequest, ApiTavrinResponse>> handlers = Handlers(groups);
        foreach (string line in Resources.Lines("commands.tsv").Skip(1))
        {
            string[] cells = line.Split('\t');
            Command command = Api.Find(cells[0]) ?? throw new InvalidDataException($"commands.tsv: no command {cells[0]}");
            if (!handlers.Remove(cells[0], out Func<Request, ApiTavrinRequest, ApiTavrinResponse>? handler))
                throw new InvalidDataException($"commands.tsv: nobody answers {cells[0]}");
            Effort effort = cells.ElementAtOrDefault(3) switch
            {
                "race" => Effort.Race,
                "search" => Effort.Search,
                "hash" => Effort.Hash,
                null or "" => Effort.Quick,
                string other => throw new InvalidDataException($"commands.tsv: {cells[0]} takes \"{other}\""),
            };
            bool changes = cells[2] == "change";
            m_routes[cells[0]] = new Route(command, cells[1], changes, changes && cells.Length < 5, effort) { Handler = handler };
        }
        if (handlers.Count > 0)
            throw new InvalidDataException($"commands.tsv lacks {string.Join(", ", handlers.Keys)}");
    }

    public IEnumerable<Route> All => m_routes.Values;

    public Route? Find(string path) => m_routes.GetValueOrDefault(path);

    private static Dictionary<string, Func<Request, ApiTavrinRequest, ApiTavrinResponse>> Handlers(IEnumerable<CommandGroup> groups)
    {
        Dictionary<string, Func<Request, ApiTavrinRequest, ApiTavrinResponse>> handlers = [];
        foreach (CommandGroup group in groups)
        {
            foreach (
                MethodInfo method in group.GetType().GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
            )
            {
                foreach (CommandAttribute mark in method.GetCustomAttributes<CommandAttribute>())
                {
                    if (!handlers.TryAdd(mark.Path, Bind(group, method, mark)))
                        throw new InvalidDataException($"{mark.Path} has two handlers, one of them {group.GetType().Name}.{method.Name}");
                }
            }
        }
        return handlers;
    }

    private static Func<Request, ApiTavrinRequest, ApiTavrinResponse> Bind(CommandGroup group, MethodInfo method, CommandAttribute mark)
    {
        string path = mark.Path;
        Command command = Api.Find(path) ?? throw new InvalidDataException($"{group.GetType().Name}.{method.Name}: no command {path}");
        ParameterInfo[] parameters = method.GetParameters();
        if (mark.IsAlike)
            return BindAlike(group, method, parameters, command);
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

    private static Func<Request, ApiTavrinRequest, ApiTavrinResponse> BindAlike(
        CommandGroup group,
        MethodInfo method,
        ParameterInfo[] parameters,
        Command command
    )
    {
        var invoker = MethodInvoker.Create(method);
        return (request, body) =>
        {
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
