using System.Diagnostics;
using Nexo;
using Quenza.Authentication;
using Quenza.Qdk.Services.Common;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;

namespace Vrelworks.Orchado;

/// <summary>Calls any operation of the given services and shows the result.</summary>
internal sealed class ServicesPage(string name, IReadOnlyList<ServiceRow> services) : DeveloperPage
{
    private const int LongestInTwoColumns = 34;

    private readonly Recollection _recollection = new();
    private int _service;
    private Operation? _operation;
    private Argument[] _arguments = [];
    private string _answer = "";

    public override string Name => name;

    public override IEnumerable<SceneObject?> Build() => _operation == null ? Overview() : Form(_operation);

    /// <summary>
    /// Returns a function that reads a value of this type from the running game, or null if the developer has to enter it.
    /// </summary>
    private static Func<object?>? Find(Type type) =>
        type == typeof(ServiceSession) ? static () => ServiceTable.Container?.Get<ServiceClientBase>().Session
        : type == typeof(ServicesSettings) ? static () => ServiceTable.Container?.Get<ServiceClientBase>().Settings
        : type == typeof(AccountDetails) ? static () => ServiceTable.Container?.Get<AuthenticationFlowBase>().Account
        : null;

    private IEnumerable<SceneObject?> Overview()
    {
        var operations = Operation.Of(services[_service]);
        yield return Ui.Setting("Service", [.. services.Select(static row => row.Name)], _service, Choose);
        yield return Ui.Actions(
            operations.Any(static operation => operation.Name.Length > LongestInTwoColumns) ? 1 : 2,
            [.. operations.Select(operation => (operation.Name, (Action)(() => Open(operation))))]);
    }

    private IEnumerable<SceneObject?> Form(Operation operation)
    {
        yield return Ui.Actions(
            3, ("All operations", () => Open(null)), ("Call", () => _ = Call(operation)), ("Copy the answer", () => Clipboard.Text = _answer));
        yield return Ui.Heading(operation.Name);
        yield return Ui.Live(() => _answer).Named("answer");
        foreach (var part in _arguments.SelectMany(static argument => argument.Build()))
        {
            yield return part;
        }
    }

    private void Choose(int service)
    {
        _service = service;
        Renew();
    }

    private void Open(Operation? operation)
    {
        (_operation, _answer) = (operation, "");
        _arguments = operation?.AskFor(new ArgumentForm(_recollection, Find)) ?? [];
        Renew();
    }

    private async Task Call(Operation operation)
    {
        var row = services[_service];
        _answer = "...";
        var start = Stopwatch.GetTimestamp();
        try
        {
            if (row.Find() is not { } service)
            {
                _answer = "The publisher's services are not running.";
                return;
            }

            var result = await (row.AsksPlayer ? AskPlayer(() => operation.Call(service, _arguments)) : operation.Call(service, _arguments));
            var answer = new AnswerReader(_recollection).Read(result, row.Answer);
            _answer = $"After {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms\n{answer}";
        }
        catch (Exception e)
        {
            // Whatever was written wrong, or went wrong, is told where the answer would stand.
            _answer = $"{e.GetType().Name}: {e.Message}";
        }
    }

    /// <summary>Closes the console while the operation shows its dialogs to the player, and then reopens it.</summary>
    private static async Task<object?> AskPlayer(Func<Task<object?>> call)
    {
        DeveloperPanel.Close();
        try
        {
            return await SignInPrompts.RunForPlayer(call);
        }
        finally
        {
            DeveloperPanel.Open();
        }
    }
}
