namespace Vrelworks.Framework.Core.Infra;

public static class AttributeExtensions
{
    /// <summary>
    /// Returns a value of the type's first attribute of the given kind, or the default value if there is none. Inherited attributes are
    /// included.
    /// </summary>
    public static TValue? GetAttributeValue<TAttribute, TValue>(this Type type, Func<TAttribute, TValue> valueSelector)
        where TAttribute : Attribute =>
        type.GetCustomAttributes(typeof(TAttribute), true).FirstOrDefault() is TAttribute attribute ? valueSelector(attribute) : default;
}
