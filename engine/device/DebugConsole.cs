using System.ComponentModel;
using System.Reflection;

namespace Nexo;

/// <summary>Moves an option of the console behind those with lower numbers.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class SortPriorityAttribute(int priority) : Attribute
{
    public int Priority => priority;
}

/// <summary>One line of the developers' console: an action to run, or a whole number to read and change.</summary>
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

    /// <summary>Runs the action; an error is logged and ends it alone.</summary>
    public void Run() => Guard.Run(((MethodInfo)_member).CreateDelegate<Action>(_page));
}

/// <summary>
/// The options that developers have while the game runs. A page of them is an object: its public methods without arguments are
/// actions, its public whole-number properties are values, and the category stands at each of them.
/// </summary>
public static class DebugConsole
{
    private const BindingFlags Own = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly;
    private static readonly List<DebugOption> Known = [];

    static DebugConsole() => ProcessState.OnReset(static () =>
    {
        Known.Clear();
        ValueChanged = null;
    });

    /// <summary>Raised when a page says that a value of that name has changed.</summary>
    public static event Action<string>? ValueChanged;

    /// <summary>All options by priority, and by their place in the page where that is equal.</summary>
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
