using System.Diagnostics;
using Nexo;
using Quenza.Authentication;
using Quenza.Qdk.Services.Common;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;

namespace Vrelworks.Orchado;

/// <summary>Calls any operation of the given services and shows the result.</summary>
internal sealed class ServicesPage(string name, IReadOnlyList<ServiceEntry> services) : DeveloperPage
{
    private const int LongestInTwoColumns = 34;

    private readonly ValueHistory _valueHistory = new();
    private int _serviceIndex;
    private Operation? _operation;
    private Argument[] _arguments = [];
    private string _result = "";

    public override string Name => name;

    public override IEnumerable<SceneObject?> Build() => _operation == null ? BuildOverview() : BuildForm(_operation);

    /// <summary>
    /// Returns a function that reads a value of this type from the running game, or null if the developer has to enter it.
    /// </summary>
    private static Func<object?>? FindGameValue(Type type) =>
        type == typeof(ServiceSession) ? static () => ServiceTable.Container?.Get<ServiceClientBase>().Session
        : type == typeof(ServicesSettings) ? static () => ServiceTable.Container?.Get<ServiceClientBase>().Settings
        : type == typeof(AccountDetails) ? static () => ServiceTable.Container?.Get<AuthenticationFlowBase>().Account
        : null;

    private IEnumerable<SceneObject?> BuildOverview()
    {
        var operations = Operation.FindAll(services[_serviceIndex]);
        yield return Ui.Setting("Service", [.. services.Select(static row => row.Name)], _serviceIndex, SelectService);
        yield return Ui.Buttons(
            operations.Any(static operation => operation.Name.Length > LongestInTwoColumns) ? 1 : 2,
            [.. operations.Select(operation => (operation.Name, (Action)(() => OpenOperation(operation))))]);
    }

    private IEnumerable<SceneObject?> BuildForm(Operation operation)
    {
        yield return Ui.Buttons(
            3, ("All operations", () => OpenOperation(null)), ("Call", () => _ = CallOperation(operation)), ("Copy the answer", () => Clipboard.Text = _result));
        yield return Ui.Heading(operation.Name);
        yield return Ui.LiveText(() => _result).Named("answer");
        foreach (var part in _arguments.SelectMany(static argument => argument.Build()))
        {
            yield return part;
        }
    }

    private void SelectService(int service)
    {
        _serviceIndex = service;
        Rebuild();
    }

    private void OpenOperation(Operation? operation)
    {
        (_operation, _result) = (operation, "");
        _arguments = operation?.CreateArguments(new ArgumentFactory(_valueHistory, FindGameValue)) ?? [];
        Rebuild();
    }

    private async Task CallOperation(Operation operation)
    {
        var row = services[_serviceIndex];
        _result = "...";
        var start = Stopwatch.GetTimestamp();
        try
        {
            if (row.Find() is not { } service)
            {
                _result = "The publisher's services are not running.";
                return;
            }

            var result = await (row.ShowsDialogs ? CallWithDialogs(() => operation.Call(service, _arguments)) : operation.Call(service, _arguments));
            var answer = new ResultFormatter(_valueHistory).Format(result, row.ResultName);
            _result = $"After {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0} ms\n{answer}";
        }
        catch (Exception e)
        {
            // Whatever was written wrong, or went wrong, is told where the answer would stand.
            _result = $"{e.GetType().Name}: {e.Message}";
        }
    }

    /// <summary>Closes the console while the operation shows its dialogs to the player, and then reopens it.</summary>
    private static async Task<object?> CallWithDialogs(Func<Task<object?>> call)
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
