using System.ComponentModel;
using System.Reflection;

namespace Nexo;

/// <summary>Sets the position of an option in the developer console. Options with lower priorities are listed first.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class SortPriorityAttribute(int priority) : Attribute
{
    public int Priority => priority;
}

/// <summary>An option in the developer console: an action that can be run or an integer that can be changed.</summary>
public sealed class DebugOption
{
    private readonly object _page;
    private readonly MemberInfo _member;

    internal DebugOption(object page, MemberInfo member)
    {
        _page = page;
        _member = member;
    }

    public string Name => _member.Name;

    public string Category => _member.GetCustomAttribute<CategoryAttribute>()?.Category ?? _page.GetType().Name;

    public int SortPriority => _member.GetCustomAttribute<SortPriorityAttribute>()?.Priority ?? 0;

    public bool IsAction => _member is MethodInfo;

    public int Value
    {
        get => (int)((PropertyInfo)_member).GetValue(_page)!;
        set => ((PropertyInfo)_member).SetValue(_page, value);
    }

    /// <summary>Runs the action. Exceptions are logged and not passed on.</summary>
    public void Run() => Guard.Run(((MethodInfo)_member).CreateDelegate<Action>(_page));
}

/// <summary>The options that developers can use while the game runs.</summary>
/// <remarks>
/// A page of options is an object. Its public methods without parameters are actions, and its public <c>int</c> properties are values.
/// <see cref="System.ComponentModel.CategoryAttribute"/> sets the category of an option.
/// </remarks>
public static class DebugConsole
{
    private const BindingFlags Own = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly;
    private static readonly List<DebugOption> Known = [];

    static DebugConsole() => ProcessState.OnReset(static () =>
    {
        Known.Clear();
        ValueChanged = null;
    });

    /// <summary>Raised with the name of a value when its page reports a change.</summary>
    public static event Action<string>? ValueChanged;

    /// <summary>All options, sorted by priority. Options with the same priority are in the order of their declaration.</summary>
    public static IReadOnlyList<DebugOption> Options => Known;

    public static void Add(INotifyPropertyChanged page)
    {
        var actions = page.GetType().GetMethods(Own).Where(static m => !m.IsSpecialName && m.ReturnType == typeof(void) && m.GetParameters().Length == 0);
        var values = page.GetType().GetProperties(Own).Where(static p => p.PropertyType == typeof(int) && p is { CanRead: true, CanWrite: true });
        var members = actions.Concat<MemberInfo>(values).OrderBy(static m => (m is PropertyInfo value ? value.GetMethod! : m).MetadataToken);
        var sorted = Known.Concat(members.Select(m => new DebugOption(page, m))).OrderBy(static o => o.SortPriority).ToList();
        Known.Clear();
        Known.AddRange(sorted);
        page.PropertyChanged += static (_, change) => ValueChanged?.Invoke(change.PropertyName ?? "");
    }
}
