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
    public void Run() => SafeInvoker.Run(((MethodInfo)_member).CreateDelegate<Action>(_page));
}

/// <summary>The options that developers can use while the game runs.</summary>
/// <remarks>
/// A page of options is an object. Its public methods without parameters are actions, and its public <c>int</c> properties are values.
/// <see cref="System.ComponentModel.CategoryAttribute"/> sets the category of an option.
/// </remarks>
public static class DebugConsole
{
    private const BindingFlags PageMembers = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly;
    private static readonly List<DebugOption> AllOptions = [];

    static DebugConsole() => StaticState.OnReset(static () =>
    {
        AllOptions.Clear();
        ValueChanged = null;
    });

    /// <summary>Raised when a page reports that one of its values has changed, with the name of the value.</summary>
    public static event Action<string>? ValueChanged;

    /// <summary>All options, sorted by priority. Options with the same priority are in the order of their declaration.</summary>
    public static IReadOnlyList<DebugOption> Options => AllOptions;

    public static void Add(INotifyPropertyChanged page)
    {
        var actions = page.GetType().GetMethods(PageMembers).Where(IsAction);
        var values = page.GetType().GetProperties(PageMembers).Where(IsValue);
        var newOptions = actions.Concat<MemberInfo>(values)
            .OrderBy(GetDeclarationOrder)
            .Select(member => new DebugOption(page, member));

        var sortedOptions = AllOptions.Concat(newOptions).OrderBy(static option => option.SortPriority).ToList();
        AllOptions.Clear();
        AllOptions.AddRange(sortedOptions);

        page.PropertyChanged += static (_, change) => ValueChanged?.Invoke(change.PropertyName ?? "");
    }

    private static bool IsAction(MethodInfo method) =>
        !method.IsSpecialName && method.ReturnType == typeof(void) && method.GetParameters().Length == 0;

    private static bool IsValue(PropertyInfo property) =>
        property.PropertyType == typeof(int) && property is { CanRead: true, CanWrite: true };

    /// <summary>Returns a sort key that puts the members of a type in the order in which they are declared.</summary>
    private static int GetDeclarationOrder(MemberInfo member)
    {
        // Only the metadata tokens of methods can be compared with each other, so the getter represents a property.
        var method = member is PropertyInfo property ? property.GetMethod! : member;
        return method.MetadataToken;
    }
}
