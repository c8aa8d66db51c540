namespace Vrelworks.Framework.Core.Infra;

public static class AttributeExtensions
{
    /// <summary>A value of a type's first attribute of a kind, inherited ones included, or the default.</summary>
    public static TValue? GetAttributeValue<TAttribute, TValue>(this Type type, Func<TAttribute, TValue> valueSelector)
        where TAttribute : Attribute =>
        type.GetCustomAttributes(typeof(TAttribute), true).FirstOrDefault() is TAttribute attribute ? valueSelector(attribute) : default;
}
