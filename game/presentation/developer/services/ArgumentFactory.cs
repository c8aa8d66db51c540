using System.Globalization;
using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>Creates the input fields for parameters of any type that the services use.</summary>
/// <param name="valueHistory">The values of earlier calls, which are suggested in the fields.</param>
/// <param name="findGameValue">
/// Returns a function that reads a value of this type from the running game, or null if the developer has to enter it.
/// </param>
internal sealed class ArgumentFactory(ValueHistory valueHistory, Func<Type, Func<object?>?> findGameValue)
{
    public Argument Create(ParameterInfo parameter) => Create(parameter.Name!, parameter.ParameterType, parameter.HasDefaultValue ? parameter.DefaultValue : null, "");

    /// <param name="owner">The name of the type that contains this value, or an empty string for a parameter.</param>
    private Argument Create(string name, Type type, object? usual, string owner)
    {
        if (findGameValue(type) is { } given)
        {
            return new GameValueArgument(name, given);
        }

        if (GetChoices(type) is { Length: > 0 } choices)
        {
            return new ChoiceArgument(name, choices, Math.Max(0, Array.FindIndex(choices, choice => Equals(choice.Value, usual))));
        }

        if (TextParser.CanParse(type))
        {
            return new TextArgument(name, type, $"{owner}.{name}", valueHistory, Convert.ToString(usual, CultureInfo.InvariantCulture)!);
        }

        if (TextParser.GetElementTypes(type) is { } elements)
        {
            var parts = elements.Select(element => Create(element.Name, element, null, "")).ToArray();
            return new CompositeArgument(name, parts, values => TextParser.CreateCollection(type, [values]));
        }

        return CreateObjectArgument(name, type);
    }

    private static (string Name, object? Value)[] GetChoices(Type type)
    {
        var plain = Nullable.GetUnderlyingType(type) ?? type;
        (string, object?)[] none = plain == type ? [] : [("-", null)];
        if (plain == typeof(bool))
        {
            return [.. none, ("no", false), ("yes", true)];
        }

        var named = plain.GetFields(BindingFlags.Public | BindingFlags.Static).Where(field => field.FieldType == plain && !field.IsSpecialName).ToArray();
        return named.Length < 2 || plain.IsPrimitive ? [] : [.. none, .. named.Select(static field => (field.Name, field.GetValue(null)))];
    }

    /// <summary>
    /// Creates fields for an object: for the parameters of its longest constructor and for its other writable properties. Some types are
    /// created by a nested builder instead. For an abstract type, one of its subclasses is created.
    /// </summary>
    private CompositeArgument CreateObjectArgument(string name, Type type)
    {
        type = ServiceTable.ConcreteTypes.GetValueOrDefault(type)
            ?? (type.IsAbstract ? type.Assembly.GetTypes().First(kind => kind.IsSubclassOf(type) && !kind.IsAbstract) : type);
        var builder = type.GetConstructors().Length == 0 ? type.GetNestedType("Builder") : null;
        var maker = (builder ?? type).GetConstructors().MaxBy(static constructor => constructor.GetParameters().Length)
            ?? throw new NotSupportedException($"Nobody can write a {type.Name}.");
        var given = maker.GetParameters();
        var set = maker.DeclaringType!.GetProperties()
            .Where(property => property.SetMethod?.IsPublic == true && !given.Any(taken => taken.Name!.Equals(property.Name, StringComparison.OrdinalIgnoreCase)))
            .Select(static property => property.SetMethod!)
            .Concat(maker.DeclaringType.GetMethods().Where(static method => method.ReturnType == method.DeclaringType && !method.IsStatic))
            .ToArray();
        Argument[] parts =
        [
            .. given.Select(member => Create(member.Name!, member.ParameterType, member.DefaultValue, type.Name)),
            .. set.SelectMany(setter => setter.GetParameters().Select(
                member => Create(setter.IsSpecialName ? setter.Name["set_".Length..] : member.Name!, member.ParameterType, null, type.Name))),
        ];
        return new CompositeArgument(name, parts, values =>
        {
            var record = maker.Invoke(values[..given.Length]);
            var next = given.Length;
            foreach (var setter in set)
            {
                setter.Invoke(record, BindingFlags.DoNotWrapExceptions, null, values[next..(next += setter.GetParameters().Length)], null);
            }

            return builder == null ? record : builder.GetMethod("Build", [])!.Invoke(record, BindingFlags.DoNotWrapExceptions, null, null, null);
        });
    }
}
