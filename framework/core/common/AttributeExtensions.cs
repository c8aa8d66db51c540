namespace Vrelworks.Framework.Core.Infra;

public static class AttributeExtensions
{
    /// <summary>
    /// Returns a value of the type's first attribute of the given kind, or the default value if there is none. Inherited attributes are
    /// included.
    /// </summary>
    public static TValue? GetAttributeValue<TAttribute, TValue>(this Type type, Func<TAttribute, TValue> valueSelector)
        where TAttribute : Attribute
    {
        var attribute = type.GetCustomAttributes(typeof(TAttribute), inherit: true).FirstOrDefault() as TAttribute;
        return attribute == null ? default : valueSelector(attribute);
    }
}
