using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Reflection;
using Quenza.Core.QLogger;

namespace Quenza.Core.Util;

/// <summary>Finds optional, platform-specific types by name and caches the results. Can be called from any thread.</summary>
/// <remarks>Searches only the assemblies that <see cref="AssemblyRegistry"/> lists when this class is first used.</remarks>
public static class ReflectionHelper
{
    private static readonly IReadOnlyList<Assembly> Assemblies = AssemblyRegistry.GetAssemblies();

    private static readonly AutoCache<string, Type?> TypeCache = new(FindType, int.MaxValue);

    private static readonly AutoCache<string, AutoCache<string, MethodInfo?>> StaticMethodCache = new(
        static typeName => new AutoCache<string, MethodInfo?>(methodName => FindMethod(typeName, methodName), int.MaxValue),
        int.MaxValue);

    public static bool TryResolveType(string qualifiedTypeName, [NotNullWhen(true)] out Type? type)
    {
        type = TypeCache[qualifiedTypeName];
        return type != null;
    }

    public static bool TryResolveStaticMethod(string qualifiedTypeName, string methodName, [NotNullWhen(true)] out MethodInfo? method)
    {
        method = StaticMethodCache[qualifiedTypeName][methodName];
        return method != null;
    }

    /// <summary>
    /// Creates an instance of the named type. Returns false if the type does not exist, or if its constructor fails, which is logged.
    /// </summary>
    public static bool TryResolve<T>(string qualifiedTypeName, [NotNullWhen(true)] out T? result, params object?[] args)
    {
        result = default;
        if (!TryResolveType(qualifiedTypeName, out var type))
        {
            return false;
        }

        try
        {
            const BindingFlags PublicConstructors = BindingFlags.Public | BindingFlags.Instance;
            result = (T)Activator.CreateInstance(type, PublicConstructors, binder: null, args, CultureInfo.CurrentCulture)!;
            return true;
        }
        catch (Exception e)
        {
            Log<T>.Debug(e, "Exception creating instance via ReflectionHelper.TryResolve():");
            return false;
        }
    }

    /// <summary>Reads a static property. Returns false if the type or the property does not exist.</summary>
    /// <param name="value">The value, or the default of <typeparamref name="T"/> if the property has another type.</param>
    /// <exception cref="TargetException">The property is not static.</exception>
    public static bool TryGetProperty<T>(string qualifiedTypeName, string propertyName, out T? value)
    {
        value = default;
        if (!TryResolveType(qualifiedTypeName, out var type) || type.GetProperty(propertyName) is not { } property)
        {
            return false;
        }

        if (property.GetValue(null) is T typedValue)
        {
            value = typedValue;
        }

        return true;
    }

    private static Type? FindType(string name)
    {
        if (name.Length == 0)
        {
            return null;
        }

        return Assemblies.Select(assembly => assembly.GetType(name)).FirstOrDefault(static type => type != null);
    }

    private static MethodInfo? FindMethod(string typeName, string methodName)
    {
        if (!TryResolveType(typeName, out var type))
        {
            return null;
        }

        return type.GetMethods().FirstOrDefault(method => method.Name == methodName);
    }
}

public static class ReflectionExtensions
{
    public static Type? GetBaseType(this Type type) => type.BaseType;

    public static bool IsEnum(this Type type) => type.IsEnum;

    public static bool IsGenericType(this Type type) => type.IsGenericType;

    public static MemberTypes GetMemberType(this MemberInfo member) => member.MemberType;

    public static Assembly GetAssembly(this Type type) => type.Assembly;
}
