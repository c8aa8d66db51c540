namespace Vrelworks.Framework.Core.Infra;

public static class AttributeExtensions
{
    /// <summary>
    /// Finds the type's first attribute of the given kind, including inherited attributes, and returns a value from it. Returns the default
    /// value if there is no such attribute.
    /// </summary>
    public static TValue? GetAttributeValue<TAttribute, TValue>(this Type type, Func<TAttribute, TValue> valueSelector)
        where TAttribute : Attribute
    {
        var attribute = type.GetCustomAttributes(typeof(TAttribute), inherit: true).FirstOrDefault() as TAttribute;
        return attribute == null ? default : valueSelector(attribute);
    }
}
