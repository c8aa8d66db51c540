using System.Diagnostics;
using Nexo;
using Quenza.Authentication;
using Quenza.Qdk.Services.Common;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;

namespace Vrelworks.Orchado;

/// <summary>Calls any operation of the given services and shows the result.</summary>
internal sealed class ServicesPage(string name, IReadOnlyList<ServiceEntry> services) : DeveloperPage
{
    /// <summary>The maximum length of an operation's name in a list with two columns.</summary>
    private const int MaxNameLengthInTwoColumns = 28;

    private readonly ValueHistory _valueHistory = new();
    private int _serviceIndex;

    /// <summary>The operation whose input fields are shown, or null if the page lists all operations.</summary>
    private ServiceOperation? _operation;
    private Argument[] _arguments = [];
    private string _result = "";

    public override string Name => name;

    public override IEnumerable<SceneObject?> Build() => _operation == null ? BuildOverview() : BuildForm(_operation);

    /// <summary>
    /// Returns a function that reads a value of the given type from the running game, or null if the developer must enter the value.
    /// </summary>
    private static Func<object?>? FindGameValueReader(Type type)
    {
        if (type == typeof(ServiceSession))
        {
            return static () => CallableServices.Container?.Get<ServiceClientBase>().Session;
        }

        if (type == typeof(ServicesSettings))
        {
            return static () => CallableServices.Container?.Get<ServiceClientBase>().Settings;
        }

        if (type == typeof(AccountDetails))
        {
            return static () => CallableServices.Container?.Get<AuthenticationFlowBase>().Account;
        }

        return null;
    }

    private IEnumerable<SceneObject?> BuildOverview()
    {
        var operations = ServiceOperation.FindAll(services[_serviceIndex]);
        var hasLongName = operations.Any(static operation => operation.Name.Length > MaxNameLengthInTwoColumns);
        yield return Ui.Setting("Service", [.. services.Select(static service => service.Name)], _serviceIndex, SelectService);
        yield return Ui.Buttons(
            columnCount: hasLongName ? 1 : 2,
            [.. operations.Select(operation => (operation.Name, (Action)(() => OpenOperation(operation))))]);
    }

    private IEnumerable<SceneObject?> BuildForm(ServiceOperation operation)
    {
        yield return Ui.Buttons(
            columnCount: 3,
            ("All operations", () => OpenOperation(null)),
            ("Call", () => _ = CallOperation(operation)),
            ("Copy the result", () => Clipboard.Text = _result));
        yield return Ui.Heading(operation.Name);
        yield return Ui.LiveText(() => _result).Named("answer");
        foreach (var field in _arguments.SelectMany(static argument => argument.Build()))
        {
            yield return field;
        }
    }

    private void SelectService(int index)
    {
        _serviceIndex = index;
        Rebuild();
    }

    private void OpenOperation(ServiceOperation? operation)
    {
        _operation = operation;
        _result = "";
        _arguments = operation?.CreateArguments(new ArgumentFactory(_valueHistory, FindGameValueReader)) ?? [];
        Rebuild();
    }

    /// <summary>Calls the operation and shows its result or its exception. Never throws an exception.</summary>
    private async Task CallOperation(ServiceOperation operation)
    {
        _result = "...";
        var startTime = Stopwatch.GetTimestamp();
        try
        {
            var serviceEntry = services[_serviceIndex];
            var service = serviceEntry.Find();
            if (service == null)
            {
                _result = "The publisher's services are not running.";
                return;
            }

            var result = serviceEntry.ShowsDialogs
                ? await CallWithDialogs(() => operation.Call(service, _arguments))
                : await operation.Call(service, _arguments);
            var resultText = new ResultFormatter(_valueHistory).Format(result, serviceEntry.ResultName);
            _result = $"After {Stopwatch.GetElapsedTime(startTime).TotalMilliseconds:0} ms\n{resultText}";
        }
        catch (Exception e)
        {
            _result = $"{e.GetType().Name}: {e.Message}";
        }
    }

    /// <summary>Closes the console while the operation shows its dialogs to the player, and then reopens it.</summary>
    private static async Task<object?> CallWithDialogs(Func<Task<object?>> call)
    {
        DeveloperPanel.Close();
        try
        {
            return await SignInPrompts.RunWithPrompts(call);
        }
        finally
        {
            DeveloperPanel.Open();
        }
    }
}
