using System.Globalization;
using System.Reflection;

namespace Vrelworks.Orchado;

/// <summary>Creates the input fields for parameters of any type that the services use.</summary>
/// <param name="valueHistory">The values of earlier calls, which are suggested in the fields.</param>
/// <param name="findGameValueReader">
/// Receives a type, and returns a function that reads a value of that type from the running game, or null if the developer must enter the
/// value.
/// </param>
internal sealed class ArgumentFactory(ValueHistory valueHistory, Func<Type, Func<object?>?> findGameValueReader)
{
    public Argument Create(ParameterInfo parameter)
    {
        var defaultValue = parameter.HasDefaultValue ? parameter.DefaultValue : null;
        return Create(parameter.Name!, parameter.ParameterType, defaultValue, ownerName: "");
    }

    /// <param name="ownerName">The name of the type that contains this value, or an empty string for a parameter.</param>
    private Argument Create(string name, Type type, object? defaultValue, string ownerName)
    {
        if (findGameValueReader(type) is { } readGameValue)
        {
            return new GameValueArgument(name, readGameValue);
        }

        var choices = GetChoices(type);
        if (choices.Length > 0)
        {
            var defaultIndex = Array.FindIndex(choices, choice => Equals(choice.Value, defaultValue));
            return new ChoiceArgument(name, choices, Math.Max(0, defaultIndex));
        }

        if (ValueParser.CanParse(type))
        {
            var defaultText = Convert.ToString(defaultValue, CultureInfo.InvariantCulture)!;
            return new TextArgument(name, type, $"{ownerName}.{name}", valueHistory, defaultText);
        }

        if (ValueParser.GetElementTypes(type) is { } elementTypes)
        {
            Argument[] elements =
                [.. elementTypes.Select(elementType => Create(elementType.Name, elementType, defaultValue: null, ownerName: ""))];
            return new CompositeArgument(name, elements, values => ValueParser.CreateCollection(type, [values]));
        }

        return CreateObjectArgument(name, type);
    }

    /// <summary>
    /// Returns the possible values of a Boolean, an enum or a type with predefined instances, or an empty array for any other type.
    /// </summary>
    private static (string Name, object? Value)[] GetChoices(Type type)
    {
        var valueType = Nullable.GetUnderlyingType(type) ?? type;
        (string, object?)[] nullChoice = valueType == type ? [] : [("-", null)];
        if (valueType == typeof(bool))
        {
            return [.. nullChoice, ("no", false), ("yes", true)];
        }

        var instances = valueType.GetFields(BindingFlags.Public | BindingFlags.Static)
            .Where(field => field.FieldType == valueType && !field.IsSpecialName)
            .ToArray();

        // Static fields of primitive types, such as int.MaxValue, are not choices. Neither is a single instance, such as string.Empty.
        var hasChoices = instances.Length >= 2 && !valueType.IsPrimitive;
        return hasChoices ? [.. nullChoice, .. instances.Select(static field => (field.Name, field.GetValue(null)))] : [];
    }

    /// <summary>
    /// Creates input fields for the members of an object: the parameters of its longest constructor, and all other writable properties.
    /// </summary>
    /// <remarks>Some types are created by a nested builder instead. For an abstract type, one of its subclasses is created.</remarks>
    private CompositeArgument CreateObjectArgument(string name, Type type)
    {
        var objectType = GetConcreteType(type);
        var builderType = objectType.GetConstructors().Length == 0 ? objectType.GetNestedType("Builder") : null;
        var constructedType = builderType ?? objectType;
        var constructor = constructedType.GetConstructors().MaxBy(static constructor => constructor.GetParameters().Length)
            ?? throw new NotSupportedException($"The developer console cannot create a '{objectType.Name}', because it has no public constructor.");
        var parameters = constructor.GetParameters();
        var setters = GetSetters(constructedType, parameters);

        Argument[] fields =
        [
            .. parameters.Select(parameter => Create(parameter.Name!, parameter.ParameterType, parameter.DefaultValue, objectType.Name)),
            .. setters.SelectMany(setter => CreateSetterArguments(setter, objectType.Name)),
        ];
        return new CompositeArgument(name, fields, CreateObject);

        // The values are those of the constructor's parameters, followed by those of each setter.
        object? CreateObject(object?[] values)
        {
            var instance = constructor.Invoke(values[..parameters.Length]);
            var setterStart = parameters.Length;
            foreach (var setter in setters)
            {
                var setterEnd = setterStart + setter.GetParameters().Length;
                Invoke(setter, instance, values[setterStart..setterEnd]);
                setterStart = setterEnd;
            }

            return builderType == null ? instance : Invoke(builderType.GetMethod("Build", [])!, instance, null);
        }
    }

    private static Type GetConcreteType(Type type)
    {
        if (CallableServices.ConcreteTypes.TryGetValue(type, out var concreteType))
        {
            return concreteType;
        }

        return type.IsAbstract ? type.Assembly.GetTypes().First(subclass => subclass.IsSubclassOf(type) && !subclass.IsAbstract) : type;
    }

    /// <summary>
    /// Returns the property setters that have no matching constructor parameter, and the builder methods that return the builder itself.
    /// </summary>
    private static MethodInfo[] GetSetters(Type type, ParameterInfo[] constructorParameters)
    {
        var propertySetters = type.GetProperties()
            .Where(property => property.SetMethod?.IsPublic == true && !IsSetByConstructor(property))
            .Select(static property => property.SetMethod!);
        var builderMethods = type.GetMethods().Where(static method => method.ReturnType == method.DeclaringType && !method.IsStatic);
        return [.. propertySetters, .. builderMethods];

        bool IsSetByConstructor(PropertyInfo property) =>
            constructorParameters.Any(parameter => parameter.Name!.Equals(property.Name, StringComparison.OrdinalIgnoreCase));
    }

    private IEnumerable<Argument> CreateSetterArguments(MethodInfo setter, string ownerName)
    {
        foreach (var parameter in setter.GetParameters())
        {
            var name = setter.IsSpecialName ? setter.Name["set_".Length..] : parameter.Name!;
            yield return Create(name, parameter.ParameterType, defaultValue: null, ownerName);
        }
    }

    private static object? Invoke(MethodInfo method, object instance, object?[]? arguments) =>
        method.Invoke(instance, BindingFlags.DoNotWrapExceptions, null, arguments, null);
}
