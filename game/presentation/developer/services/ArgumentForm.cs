/*
 * Chooses an input for a type by trying, in this order, a value from the game, a list of choices,
 * a text field, a collection and finally an object with parts. Collections and objects call For
 * again for their parts and pass the group a function that builds the instance from the entered
 * values. Those values are matched by position, so the parts must keep the order of the
 * constructor's parameters or of the properties.
 */
using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>Finds out how a developer can fill in a value of any type that services take.</summary>
/// <param name="recollection">What was written and answered before.</param>
/// <param name="find">Finds a value that the game has; none for the types that it has not.</param>
internal sealed class ArgumentForm(Recollection recollection, Func<Type, Func<object?>?> find)
{
    /// <summary>
    /// A parameter has no owner, so its text is remembered under a key such as ".name".
    /// </summary>
    public Argument For(ParameterInfo parameter) => For(parameter.Name!, parameter.ParameterType, parameter.HasDefaultValue ? parameter.DefaultValue : null, "");

    /// <param name="owner">The type of which this is a part.</param>
    private Argument For(string name, Type type, object? usual, string owner)
    {
        // Comes first, so a value from the game wins even if the type could be typed in.
        if (find(type) is { } given)
        {
            return new GivenArgument(name, given);
        }

        if (ChoicesOf(type) is { Length: > 0 } choices)
        {
            // FindIndex returns -1 if no choice equals the default, and Max turns that into the
            // first choice.
            return new ChoiceArgument(name, choices, Math.Max(0, Array.FindIndex(choices, choice => Equals(choice.Value, usual))));
        }

        if (TextValue.CanRead(type))
        {
            // The key has the same "Type.Property" form as the places in AnswerReader.
            return new TextArgument(name, type, $"{owner}.{name}", recollection);
        }

        if (TextValue.ElementsOf(type) is { } elements)
        {
            // The parts describe a single entry, so Collect receives one row of values.
            var parts = elements.Select(element => For(element.Name, element, null, "")).ToArray();
            return new GroupArgument(name, parts, values => TextValue.Collect(type, [values]));
        }

        return Record(name, type);
    }

    /// <summary>
    /// A nullable type gets "-" for null in front: bool? offers "-", "no" and "yes".
    /// </summary>
    private static (string Name, object? Value)[] ChoicesOf(Type type)
    {
        var plain = Nullable.GetUnderlyingType(type) ?? type;
        (string, object?)[] none = plain == type ? [] : [("-", null)];
        if (plain == typeof(bool))
        {
            return [.. none, ("no", false), ("yes", true)];
        }

        // Finds enum members and predefined instances. A single one is no choice, so string with
        // its Empty still gets a text field; the primitive check does the same for int with
        // MinValue and MaxValue.
        var named = plain.GetFields(BindingFlags.Public | BindingFlags.Static).Where(field => field.FieldType == plain && !field.IsSpecialName).ToArray();
        return named.Length < 2 || plain.IsPrimitive ? [] : [.. none, .. named.Select(static field => (field.Name, field.GetValue(null)))];
    }

    private GroupArgument Record(string name, Type type)
    {
        // MaxBy returns null for a type without public constructors, such as an interface, which
        // leads to the exception.
        var maker = type.GetConstructors().MaxBy(static constructor => constructor.GetParameters().Length)
            ?? throw new NotSupportedException($"Nobody can write a {type.Name}.");
        if (maker.GetParameters() is { Length: > 0 } members)
        {
            // A member without a default reports DBNull, which matches no choice, so the first one
            // is selected.
            return new GroupArgument(
                name, [.. members.Select(member => For(member.Name!, member.ParameterType, member.DefaultValue, type.Name))], maker.Invoke);
        }

        // Reached only if the longest constructor takes no parameters; the values then go in
        // through the public setters.
        var properties = type.GetProperties().Where(static property => property.SetMethod?.IsPublic == true).ToArray();
        return new GroupArgument(name, [.. properties.Select(property => For(property.Name, property.PropertyType, null, type.Name))], values =>
        {
            var record = maker.Invoke(null);
            for (var i = 0; i < properties.Length; i++)
            {
                // Index i names the same property here as in the list of parts above.
                properties[i].SetValue(record, values[i]);
            }

            return record;
        });
    }
}
